#include "display/TextField.h"

#include "display/BitmapFont.h"
#include "display/TextLines.h"
#include "platform/Error.h"
#include "platform/Utf8.h"

#include <gtest/gtest.h>

using namespace display;
using platform::create;

namespace {

// Every glyph is 10 pixels wide, a blank 5, a line 20 high.
std::string description() {
    std::string text = R"(<font name="blocks" size="20" lineHeight="20" base="16"><glyph code="32" advance="5"/>)";
    for (const char32_t code : {U'a', U'b', U'c', U'-', U'?', U'\u0436'})
        text += "<glyph code=\"" + std::to_string(uint32_t(code)) +
                R"(" x="0" y="0" width="8" height="10" offsetX="1" offsetY="5" advance="10"/>)";
    return text + R"(<kerning left="97" right="98" amount="-2"/></font>)";
}

std::string lines(std::string_view text, double width, decltype(breakLines)& breakThem = breakLines) {
    const auto characters = platform::fromUtf8(text);
    std::string found;
    for (const auto& line : breakThem(characters, std::vector<double>(characters.size(), 1), width))
        found += platform::toUtf8(characters.substr(line.begin, line.end - line.begin)) + "|";
    return found;
}

class TextFieldTest : public testing::Test {
protected:
    TextFieldTest() {
        BitmapFont::registerFont(Texture::empty(32, 32), description());
        field->setFontName("blocks");
        field->setFontSize(20);
    }

    std::shared_ptr<TextField> field = create<TextField>(100, 50);
};

} // namespace

TEST(TextLines, breakWhereAReaderWouldBreakThem) {
    const struct {
        std::string_view text;
        double width;
        std::string expected;
    } cases[] = {
        {"", 5, "|"}, {"aa bb cc", 5, "aa bb|cc|"}, {"aa bb  cc", 4, "aa|bb|cc|"}, // Blanks at the edge hang over it.
        {"aa\n\nbb\n", 9, "aa||bb||"}, {"aaaaaaa bb", 3, "aaa|aaa|a|bb|"}, {"aa-bb", 3, "aa-|bb|"},
        {"a\u00a0b c", 3, "a\u00a0b|c|"},           // Holds together what it joins.
        {"aa bb \u2014 cc", 6, "aa|bb \u2014|cc|"}, // No line begins with a dash.
        {"aaa", 0, "a|a|a|"},                       // No room at all: still one on each line.
    };
    for (const auto& [text, width, expected] : cases)
        EXPECT_EQ(lines(text, width), expected) << text << " in " << width;
}

TEST(TextLines, areMuchAlikeWhereTheyAreCentred) {
    const struct {
        std::string_view text;
        double width;
        std::string expected;
    } cases[] = {
        {"aa aa aa aa aa bb", 14, "aa aa aa|aa aa bb|"}, {"a a a aaaaaaa", 8, "a a a|aaaaaaa|"}, // Words stay whole.
        {"aaaaaaa b", 3, "aaa|aaa|a b|"},                                                        // This one never was.
        {"aa bb", 5, "aa bb|"}, {"aa aa aa aa\nbb", 11, "aa aa aa aa|bb|"},
        {"aaa aaa bb\naaa aaa\n", 8, "aaa|aaa bb|aaa aaa||"}, // Each paragraph for itself.
    };
    for (const auto& [text, width, expected] : cases)
        EXPECT_EQ(lines(text, width, breakEvenly), expected) << text << " in " << width;
}

TEST_F(TextFieldTest, growsAsItsModeSays) {
    const struct {
        TextAutoSize mode;
        const char* text;
        double width, height;
        int lines;
    } cases[] = {
        {TextAutoSize::NONE, "ccc ccc ccc ccc", 100, 50, 2},
        {TextAutoSize::HORIZONTAL, "ccc ccc ccc ccc", 135, 50, 1},
        {TextAutoSize::HORIZONTAL, "cc\nc", 20, 50, 2},
        {TextAutoSize::VERTICAL, "ccc ccc ccc ccc", 100, 40, 2},
        {TextAutoSize::BOTH, "ccc\nccc \u0436", 45, 40, 2},
        {TextAutoSize::BOTH, "abz", 28, 20, 1}, // Kerned; a question mark for what the font lacks.
        {TextAutoSize::BOTH, "", 0, 0, 0},
    };
    for (const auto& [mode, text, width, height, lineCount] : cases) {
        field->setAutoSize(TextAutoSize::NONE);
        field->setWidth(100);
        field->setHeight(50);
        field->setAutoSize(mode);
        field->setText(text);
        EXPECT_DOUBLE_EQ(field->width(), width) << text;
        EXPECT_DOUBLE_EQ(field->height(), height) << text;
        EXPECT_EQ(field->lineCount(), lineCount) << text;
    }
}

TEST_F(TextFieldTest, aCentredTextKeepsItsLinesWhenItsMeasuredWidthBecomesItsBox) {
    field->setHorizontalAlign("center");
    field->setAutoSize(TextAutoSize::BOTH);
    field->setFontSize(13); // Widths without a short form.
    field->setText("cc\nacba");
    const double measured = field->textBounds().width;
    field->setWidth(measured);
    field->setAutoSize(TextAutoSize::VERTICAL);
    EXPECT_EQ(field->lineCount(), 2);
    EXPECT_EQ(field->textBounds().width, measured);
}

TEST_F(TextFieldTest, measuresAtOnceInScaledPixels) {
    field->setAutoSize(TextAutoSize::BOTH);
    field->setText("cc\ncc\ncc");
    field->setFontSize(10);
    field->setLeading(-3);
    field->setScaleX(2);
    EXPECT_DOUBLE_EQ(field->width(), 20);
    EXPECT_DOUBLE_EQ(field->height(), 24) << "three lines of 10 with two distances of -3 between them";

    field->setAutoSize(TextAutoSize::NONE);
    field->setWidth(50);
    field->setHeight(60);
    EXPECT_DOUBLE_EQ(field->width(), 100) << "the box is set, the scale stays";
    field->setHorizontalAlign("right");
    field->setVerticalAlign("bottom");
    EXPECT_EQ(field->textBounds(), (Rectangle{40, 36, 10, 24}));
}

TEST(BitmapFont, refusesABrokenDescription) {
    const auto page = Texture::empty(8, 8);
    for (const char* broken : {"", "<font name=\"a\" size=\"0\" lineHeight=\"3\"/>", "<font name=\"a\" size=\"9\"",
             "<font name=\"a\" size=\"nan\" lineHeight=\"3\"/>", "<font name=\"a\" size=\"9\" lineHeight=\"1e999\"/>",
             "<font name=\"a\" size=\"9\" lineHeight=\"9\"><glyph code=\"65\" x=\"4\" width=\"5\" "
             "height=\"5\"/></font>"})
        EXPECT_THROW(BitmapFont(page, broken), platform::Error) << broken;
}
