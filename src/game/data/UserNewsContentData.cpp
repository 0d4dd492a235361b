#include "game/data/UserNewsContentData.h"

#include "corelib/Logger.h"
#include "game/core/ClientPlatform.h"

#include <nlohmann/json.hpp>

namespace game::data {

namespace {

/// What is there and a text; else nothing.
std::string stringIn(const nlohmann::json& object, const std::string& key) {
    const auto member = object.is_object() ? object.find(key) : object.end();
    return member != object.end() && member->is_string() ? member->get<std::string>() : "";
}

/// Not copied: who knows how deep it goes.
const nlohmann::json& objectIn(const nlohmann::json& object, std::string_view key) {
    static const nlohmann::json nothing = nlohmann::json::object();
    const auto member = object.is_object() ? object.find(key) : object.end();
    return member != object.end() && member->is_object() ? *member : nothing;
}

} // namespace

UserNewsContentData::UserNewsContentData(const std::string& content, const std::string& langCode) {
    const auto json = nlohmann::json::parse(content, nullptr, false);
    const auto& inLanguage = objectIn(json, langCode);
    isMissing = inLanguage.empty();
    if (isMissing)
        corelib::Logger::logWarning("UserNewsContentData", "News without content in language " + langCode);
    title = stringIn(inLanguage, "title");
    text = stringIn(inLanguage, "text");
    time = stringIn(inLanguage, "time");
    smallPicture = stringIn(inLanguage, "small_picture");
    bigPicture = stringIn(inLanguage, "big_picture");
    readButton(objectIn(inLanguage, "button"));
}

void UserNewsContentData::readButton(const nlohmann::json& button) {
    buttonLabel = stringIn(button, "label");
    const auto& screen = objectIn(button, "screen");
    buttonScreenName = stringIn(screen, "name");
    buttonScreenTab = stringIn(screen, "tab");
    buttonUrl = stringIn(objectIn(button, "url"), std::to_string(core::ClientPlatform::ID));
}

} // namespace game::data
