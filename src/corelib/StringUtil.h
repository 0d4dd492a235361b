#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace corelib {

/// What placeholders stand for: {"time", "05:00"}.
using Replacements = std::vector<std::pair<std::string, std::string>>;

/// Texts that the player reads: placeholders, plural forms, times, short numbers.
class StringUtil {
public:
    /// Characters that names may hold, in the notation of input fields.
    static constexpr std::string_view VALID_CHAR_RESTRICT = "A-Z_a-zа-яА-Я0-9.";

    /// Fills "$(key)$"; unknown keys stay as they are.
    static std::string replacer(std::string text, const Replacements& replacements);
    /// One of three forms separated by commas, as Russian counts: one, few, many.
    static std::string declension(int64_t value, std::string_view forms);
    /// "5 $([one,few,many])$" with the form for the value.
    static std::string formatStringWithDeclension(std::string text, int64_t value);

    /// "01:23:20"; with forms of the word "day" "1 one 03:46:40".
    static std::string secondsToTimeString(
        int64_t seconds, std::string_view daysDeclensionLabel = {}, bool hideHoursIfBig = false);
    static std::string secondsToDaysDeclension(int64_t seconds, std::string_view daysLabel);
    static std::string msToTimeString(int64_t milliseconds);
    static std::string addLeadingZeroes(int64_t value, int charsCount = 2);

    /// "1.05K", "2.14B": at most four characters and the suffix, cut and never rounded.
    static std::string getShortNumberString(int32_t number);

    /// Takes out carriage returns; a written "\n" becomes a line break.
    static std::string removeNotValidEOL(std::string text);
    /// Without the characters outside VALID_CHAR_RESTRICT.
    static std::string removeNoValidChars(std::string_view text);
    static bool containsNovalidChars(std::string_view text) { return removeNoValidChars(text) != text; }

    /// In front of the character of that index; beyond the end it is appended.
    static std::string insertStringAt(const std::string& text, std::string_view inserted, int index);

    /// "1, 2,3"; what is no number counts as 0.
    static std::vector<int> stringToIntArray(std::string_view text);
    static std::vector<std::string> split(std::string_view text, char separator);
    static std::string_view trim(std::string_view text);
    static std::string join(const std::vector<std::string>& pieces, std::string_view separator);
    static std::string replaceAll(std::string text, std::string_view from, std::string_view to);
};

} // namespace corelib
