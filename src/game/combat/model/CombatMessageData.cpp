#include "game/combat/model/CombatMessageData.h"

#include "corelib/Logger.h"

#include <nlohmann/json.hpp>

namespace game::combat {

using nlohmann::json;

namespace {

// What has another type than expected counts as missing.

const json& part(const json& object, const char* key) {
    static const json nothing;
    const auto found = object.is_object() ? object.find(key) : object.end();
    return object.is_object() && found != object.end() ? *found : nothing;
}
std::string textIn(const json& object, const char* key, const std::string& otherwise = "") {
    const auto& value = part(object, key);
    return value.is_string() ? value.get<std::string>() : otherwise;
}
int numberIn(const json& object, const char* key, int otherwise = 0) {
    const auto& value = part(object, key);
    return value.is_number_integer() ? int(value.get<int64_t>()) : otherwise;
}

MessageContent readContent(const json& message) {
    MessageContent content{.isRow = textIn(part(message, "params"), "layout") == "h"};
    for (const auto& element : part(message, "elements")) {
        const std::string type = textIn(element, "type");
        if (type != "text" && type != "image")
            continue;
        using Type = MessageContent::Element::Type;
        content.elements.push_back({.type = type == "text" ? Type::TEXT : Type::IMAGE,
            .key = textIn(element, "key"),
            .size = numberIn(element, "size", 16),
            .color = unsigned(numberIn(element, "color", 0xFFFFFF)),
            .align = textIn(element, "align", "center")});
    }
    return content;
}

} // namespace

MessageContent MessageContent::parse(const std::string& text) {
    return readContent(json::parse(text, nullptr, false));
}

std::shared_ptr<CombatMessageData> CombatMessageData::parse(const std::string& text) {
    const auto source = corelib::LogSource::ofClass<CombatMessageData>();
    const auto message = json::parse(text, nullptr, false);
    if (message.is_discarded()) {
        corelib::Logger::logWarning(source, "is not json");
        return nullptr;
    }
    const auto& elements = part(message, "elements");
    const std::string view = textIn(message, "view");
    const bool hasElements = elements.is_array() || (elements.is_null() && message.contains("elements"));
    if (view.empty() || !hasElements) {
        corelib::Logger::logWarning(source, "no required properties");
        return nullptr;
    }
    if (view != "bubble" && view != "delta")
        return nullptr;
    const auto& params = part(message, "params");
    return std::make_shared<CombatMessageData>(CombatMessageData{.view = view == "bubble" ? View::BUBBLE : View::DELTA,
        .content = readContent(message),
        .time = numberIn(params, "time"),
        .target = textIn(params, "target"),
        .waitEffectId = numberIn(params, "wait_effect")});
}

} // namespace game::combat
