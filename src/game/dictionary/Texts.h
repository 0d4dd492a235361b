#pragma once

#include <string>
#include <string_view>

/// Texts and numbers of the dictionary by their keys: all that most views want of it. Records by id are asked of
/// `dic()` (DictionariesManager.h), which is dearer to include.
namespace game::dictionary {

/// In the player's language; the key itself when there is no text for it.
std::string getText(std::string_view key);
/// For texts that only this client has added: content made for others lacks them.
std::string getText(std::string_view key, const std::string& otherwise);

// Without a number under that name they warn and give the default.
int getParameterInt(std::string_view name, int defaultValue = 0);
double getParameterNumber(std::string_view name, double defaultValue = 0);
/// Empty when there is none.
std::string getParameterString(std::string_view name);

} // namespace game::dictionary

namespace game {
using dictionary::getParameterInt;
using dictionary::getParameterNumber;
using dictionary::getParameterString;
using dictionary::getText;
} // namespace game
