/*
 * Turns a skeleton description into Json and reads its members so that odd input gives defaults,
 * not exceptions. Lookups by name go through member(), whose shared null for a missing name or a
 * non-object lets callers chain them unchecked. Returned references may point into the document,
 * which must outlive them.
 */
#include "skeleton/JsonFields.h"

#include "platform/Error.h"
#include "platform/formats/NumberText.h"

#include <cmath>

namespace skeleton {

Json parseJson(std::string_view text) {
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    // With exceptions off, broken text comes back as a discarded value, which is no object either,
    // so one check rejects both.
    auto json = Json::parse(text, nullptr, false);
    if (!json.is_object())
        throw platform::Error("The description of a skeleton is no JSON object");
    return json;
}

const Json& member(const Json& object, std::string_view name) {
    static const Json missing;
    if (!object.is_object())
        return missing;
    const auto found = object.find(name);
    return found == object.end() ? missing : *found;
}

const Json& group(const Json& object, std::string_view name) {
    static const Json empty;
    const auto& value = member(object, name);
    return value.is_structured() ? value : empty;
}

bool has(const Json& object, std::string_view name) {
    return !member(object, name).is_null();
}

double toNumber(const Json& value, double missing) {
    constexpr double MOST = 1e9; // Beyond it, sums of them would be no numbers any more.
    const double number = value.is_number()   ? value.get<double>()
                          : value.is_string() ? platform::parseNumber(value.get_ref<const std::string&>(), missing)
                                              : missing;
    // NaN fails this comparison too and becomes the default, as 2e9 does. The default itself goes
    // out unchecked, so a caller may pass NAN to notice a missing number.
    return std::abs(number) <= MOST ? number : missing;
}

double number(const Json& object, std::string_view name, double missing) {
    return toNumber(member(object, name), missing);
}

bool flag(const Json& object, std::string_view name, bool missing) {
    const auto& value = member(object, name);
    if (value.is_boolean())
        return value.get<bool>();
    if (value.is_string())
        return value == "true" || value == "1";
    return value.is_number() ? value.get<double>() != 0 : missing;
}

const std::string& text(const Json& object, std::string_view name) {
    static const std::string missing;
    const auto& value = member(object, name);
    return value.is_string() ? value.get_ref<const std::string&>() : missing;
}

} // namespace skeleton
