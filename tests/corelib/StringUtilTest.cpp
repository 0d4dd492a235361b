#include "corelib/StringUtil.h"

#include <gtest/gtest.h>

using corelib::StringUtil;

TEST(StringUtil, fillsPlaceholdersLiterally) {
    EXPECT_EQ(StringUtil::replacer("$(a)$ and $(a)$, not $(b)$", {{"a", "$1"}}), "$1 and $1, not $(b)$");
    EXPECT_EQ(StringUtil::formatStringWithDeclension("5 $([one,few,many])$!", 5), "5 many!");
    EXPECT_EQ(StringUtil::formatStringWithDeclension("5 $([one", 5), "5 $([one");
}

TEST(StringUtil, choosesPluralsAsRussianCounts) {
    const std::pair<std::string, std::vector<int>> cases[] = {
        {"one", {1, 21, 101, 121, -1}}, {"few", {2, 4, 22, -22}}, {"many", {0, 5, 11, 12, 14, 20, 25, 111, 112}}};
    for (const auto& [form, values] : cases)
        for (const int value : values)
            EXPECT_EQ(StringUtil::declension(value, "one,few,many"), form) << value;
    EXPECT_EQ(StringUtil::declension(5, "one"), "");
    EXPECT_EQ(StringUtil::declension(1, "day,days,days"), "day");
    EXPECT_EQ(StringUtil::declension(21, "day,days,days"), "days") << "only Russian begins anew";
}

TEST(StringUtil, writesTimes) {
    EXPECT_EQ(StringUtil::secondsToTimeString(1000000), "277:46:40");
    EXPECT_EQ(StringUtil::secondsToTimeString(100000, "one,few,many"), "1 one 03:46:40");
    EXPECT_EQ(StringUtil::secondsToTimeString(100000, "one,few,many", true), "1 one");
    EXPECT_EQ(StringUtil::secondsToTimeString(3599, "one,few,many"), "00:59:59");
    EXPECT_EQ(StringUtil::msToTimeString(1000000), "00:16:40");
}

TEST(StringUtil, shortensNumbersByCutting) {
    const std::pair<int, const char*> cases[] = {{0, "0"}, {999, "999"}, {1000, "1K"}, {1005, "1K"}, {1050, "1.05K"},
        {1500, "1.5K"}, {1234, "1.23K"}, {12345, "12.3K"}, {10000, "10K"}, {999999, "999K"}, {1000000, "1M"},
        {2147483647, "2.14B"}, {-1500, "-1.5K"}};
    for (const auto& [number, text] : cases)
        EXPECT_EQ(StringUtil::getShortNumberString(number), text) << number;
}

TEST(StringUtil, cleansTexts) {
    EXPECT_EQ(StringUtil::removeNoValidChars("Ник-Name 1.0!Ё"), "НикName1.0");
    EXPECT_TRUE(StringUtil::containsNovalidChars("a b"));
    EXPECT_EQ(StringUtil::removeNotValidEOL("a\\nb\r\\nc"), "a\nb\nc");
    EXPECT_EQ(StringUtil::stringToIntArray("7, x,-2.9"), std::vector<int>({7, 0, -2}));
}

TEST(StringUtil, insertsAtACharacterNotAByte) {
    EXPECT_EQ(StringUtil::insertStringAt("яб", "X", 1), "яXб");
    EXPECT_EQ(StringUtil::insertStringAt("абв", "X", -1), "Xабв");
    EXPECT_EQ(StringUtil::insertStringAt("абв", "X", 10), "абвX");
}
