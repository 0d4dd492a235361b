#pragma once

#include <memory>
#include <string>
#include <vector>

namespace game::combat {

/// Texts and pictures in a row or a column. Speech, scripted texts and the hints of the search consist of them.
struct MessageContent {
    struct Element {
        enum class Type { TEXT, IMAGE };

        Type type = Type::TEXT;
        std::string key; ///< Of the dictionary.
        int size = 16;
        unsigned color = 0xFFFFFF;
        std::string align = "center";
    };

    std::vector<Element> elements{};
    bool isRow = false;

    /// From the server's JSON; empty when it holds none.
    static MessageContent parse(const std::string& json);
};

/// Something that is said or written while a duel goes on.
struct CombatMessageData {
    enum class View { BUBBLE, DELTA };

    View view = View::BUBBLE;
    MessageContent content{};
    int time = 0; ///< Milliseconds.
    std::string target{};
    int waitEffectId = 0; ///< It comes when this effect has been played; 0: at once.
    bool actorIsLeftPlayer = false;

    /// A bubble that stays until the next one at its place.
    bool isTimeless() const { return time <= 0; }
    /// A bubble that only ends the one before.
    bool isBreaker() const { return content.elements.empty(); }

    /// Null, with a warning, when the text is no message.
    static std::shared_ptr<CombatMessageData> parse(const std::string& json);
};

} // namespace game::combat
