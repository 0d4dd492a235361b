#pragma once

#include <functional>
#include <string>

namespace game::screens {

/// What the dictionary says of a spell, for text fields that ask again when the language changes.
struct SpellTexts {
    static std::function<std::string()> title(int spellId);
    static std::function<std::string()> description(int spellId);
};

} // namespace game::screens
