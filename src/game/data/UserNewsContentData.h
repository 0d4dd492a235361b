#pragma once

#include <nlohmann/json_fwd.hpp>

#include <string>

namespace game::data {

/// What a news item says in one language. It may be anything: it comes from outside.
class UserNewsContentData {
public:
    explicit UserNewsContentData(const std::string& content, const std::string& langCode);

    bool isMissing; ///< Nothing is said in this language.
    std::string title;
    std::string text;
    std::string time; ///< With a placeholder for the time left.
    std::string smallPicture;
    std::string bigPicture;

    bool hasButton() const { return !buttonLabel.empty() && !(buttonScreenName.empty() && buttonUrl.empty()); }
    std::string buttonLabel;
    std::string buttonScreenName;
    std::string buttonScreenTab;
    std::string buttonUrl;

private:
    void readButton(const nlohmann::json& button);
};

} // namespace game::data
