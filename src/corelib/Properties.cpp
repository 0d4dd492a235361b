#include "corelib/Properties.h"

#include "platform/Utf8.h"
#include "platform/formats/NumberText.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

namespace corelib {

using Json = nlohmann::ordered_json;

Value::Value(Properties object) : _value(std::make_shared<const Properties>(std::move(object))) {}

const Properties* Value::object() const {
    const auto* object = std::get_if<std::shared_ptr<const Properties>>(&_value);
    return object ? object->get() : nullptr;
}

std::string Value::toString() const {
    if (const auto* own = text())
        return *own;
    if (const auto* own = number())
        return platform::shortestText(*own);
    return toJsonText();
}

Json Value::toJson() const {
    if (const auto* own = boolean())
        return *own;
    if (const auto* own = number()) {
        // Whole numbers are written without a point.
        const bool isWhole = std::trunc(*own) == *own && std::abs(*own) < 9e15;
        return isWhole ? Json(int64_t(*own)) : Json(*own);
    }
    if (const auto* own = text())
        return platform::repairUtf8(*own);
    if (const auto* own = list()) {
        Json json = Json::array();
        for (const auto& item : *own)
            json.push_back(item.toJson());
        return json;
    }
    if (const auto* own = object()) {
        Json json = Json::object();
        for (const auto& [name, value] : *own)
            json[name] = value.toJson();
        return json;
    }
    return nullptr;
}

namespace {

// What lies deeper is left out: texts from outside may go as deep as they like, our stack may not.
constexpr int MOST_LEVELS = 100;

Value convert(const Json& json, int levels) {
    if (json.is_boolean())
        return json.get<bool>();
    if (json.is_number())
        return json.get<double>();
    if (json.is_string())
        return json.get<std::string>();
    if (levels == 0)
        return {};
    if (json.is_array()) {
        Value::List items;
        for (const auto& item : json)
            items.push_back(convert(item, levels - 1));
        return items;
    }
    if (json.is_object()) {
        Properties object;
        for (const auto& [name, value] : json.items())
            object.set(name, convert(value, levels - 1));
        return object;
    }
    return {};
}

} // namespace

Value Value::fromJson(const Json& json) {
    return convert(json, MOST_LEVELS);
}

std::optional<Value> Value::parseJson(std::string_view text) {
    const auto json = Json::parse(text, nullptr, false);
    return json.is_discarded() ? std::nullopt : std::optional(fromJson(json));
}

// What is no UTF-8 must not keep a report from being written.
std::string Value::toJsonText() const {
    return toJson().dump(-1, ' ', false, Json::error_handler_t::replace);
}

bool operator==(const Value& a, const Value& b) {
    if (a.object() && b.object())
        return *a.object() == *b.object();
    return a._value == b._value;
}

Properties::Properties(std::initializer_list<Pair> pairs) {
    for (const auto& [name, value] : pairs)
        set(name, value);
}

const Value* Properties::find(std::string_view name) const {
    const auto found = std::find_if(_pairs.begin(), _pairs.end(), [&](const Pair& pair) { return pair.first == name; });
    return found == _pairs.end() ? nullptr : &found->second;
}

std::string Properties::text(std::string_view name) const {
    const auto* value = find(name);
    return value ? value->toString() : "";
}

void Properties::set(std::string_view name, Value value) {
    if (const auto* known = find(name))
        const_cast<Value&>(*known) = std::move(value);
    else
        _pairs.emplace_back(name, std::move(value));
}

bool Properties::remove(std::string_view name) {
    return std::erase_if(_pairs, [&](const Pair& pair) { return pair.first == name; }) > 0;
}

} // namespace corelib
