#include "platform/Utf8.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(Utf8, readsWhatItWritesAndMarksWhatIsBroken) {
    const std::string good = "A\u00e9\u0436\u20ac\U0001F600";
    EXPECT_EQ(fromUtf8(good), U"A\u00e9\u0436\u20ac\U0001F600");
    EXPECT_EQ(toUtf8(fromUtf8(good)), good);

    const struct {
        std::string_view bytes;
        std::u32string characters;
    } broken[] = {
        {"\xFFz", U"\uFFFDz"},
        {"\xD0", U"\uFFFD"},                     // Cut off.
        {"\xC0\x80", U"\uFFFD\uFFFD"},           // Longer than needed.
        {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"}, // Half of a pair.
        {"\xF4\x90\x80\x80!", U"\uFFFD\uFFFD\uFFFD\uFFFD!"},
    };
    for (const auto& [bytes, characters] : broken)
        EXPECT_EQ(fromUtf8(bytes), characters);
}
