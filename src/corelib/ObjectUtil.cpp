#include "corelib/ObjectUtil.h"

namespace corelib {

std::string ObjectUtil::objectToString(
    const Properties& object, std::string_view prefix, std::string_view assignment, std::string_view separator) {
    std::string text;
    for (const auto& [name, value] : object) {
        if (!text.empty())
            text += separator;
        text.append(prefix).append(name).append(assignment).append(value.toString());
    }
    return text;
}

void ObjectUtil::objectToOneDimensionObject(const Properties& source, Properties& target, std::string_view prefix) {
    for (const auto& [name, value] : source) {
        const std::string longName = std::string(prefix) + "." + name;
        if (const auto* inner = value.object())
            objectToOneDimensionObject(*inner, target, longName);
        else
            target.set(longName, value);
    }
}

void ObjectUtil::appendPropertiesToObject(Properties& object, const Properties& additional) {
    for (const auto& [name, value] : additional)
        object.set(name, value);
}

} // namespace corelib
