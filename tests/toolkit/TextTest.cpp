#include "display/BitmapFont.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/text/BitmapFonts.h"
#include "toolkit/text/SmartTextField.h"

#include <gtest/gtest.h>

using namespace toolkit;
using platform::create;

namespace {

/// Every letter is 10 wide and every line 20 high.
class SmartTextFieldTest : public testing::Test {
protected:
    std::shared_ptr<VerticalGroup> column = create<VerticalGroup>();

    void SetUp() override {
        std::string font = R"(<font name="test_20" size="20" lineHeight="20" base="15">)";
        for (const char letter : std::string(" ?ab\\<>"))
            font += "<glyph code=\"" + std::to_string(letter) + "\" advance=\"10\"/>";
        BitmapFonts::registerFont("test", display::Texture::fromColor(8, 8, 0), font + "</font>");
    }

    std::shared_ptr<SmartTextField> add(const std::string& text, std::string_view align = "left") {
        auto field = column->add<SmartTextField>(TextFormat{.font = "test", .size = 20, .align = align});
        field->setText(text);
        return field;
    }
};

} // namespace

TEST_F(SmartTextFieldTest, showsTextWithoutItsMarkup) {
    const struct {
        const char* given;
        const char* shown;
    } cases[] = {
        {"a<b>b</b>a", "aba"},
        {"a<>b", "a<>b"},
        {"a < b", "a < b"},
        {"a<b\nb>a", "a<b\nb>a"}, // A tag has no line break.
        {"a\r\nb\\nb", "a\nb\nb"},
        {"", ""},
    };
    const auto field = add("");
    for (const auto& [given, shown] : cases) {
        field->setText(given);
        EXPECT_EQ(field->text(), shown) << given;
    }
}

TEST_F(SmartTextFieldTest, isAsLargeAsItsTextUnlessToldOtherwise) {
    const auto below = [this] { return column->childAt(1)->y(); };
    const auto field = add("aaaa bbbb");
    add("b");
    column->updateSize();
    EXPECT_EQ(field->width(), 90);
    EXPECT_EQ(below(), 20);
    field->setScale(2);
    column->updateSize();
    EXPECT_EQ(field->width(), 180);
    EXPECT_EQ(below(), 40);
    field->setScale(1);
    field->setWidth(60); // Two lines.
    field->setText("aaaa bbbb");
    column->updateSize();
    EXPECT_EQ(below(), 40);
    field->setHeight(25);
    column->updateSize();
    EXPECT_EQ(below(), 25);
}

TEST_F(SmartTextFieldTest, breaksItsLinesAtTheWidthThatItsParentGives) {
    column->setWidth(60);
    const auto field = add("aaaa bbbb");
    field->setWidthType(SizeType::FILL);
    add("b");
    column->prerenderTree();
    EXPECT_EQ(field->height(), 40);
    EXPECT_EQ(column->childAt(1)->y(), 40);
    EXPECT_EQ(column->height(), 60);
    column->setWidth(200);
    column->prerenderTree();
    EXPECT_EQ(column->childAt(1)->y(), 20);
}

TEST_F(SmartTextFieldTest, alignsLinesWithinTheLongest) {
    const auto field = add("aaaa\nb", "center");
    EXPECT_EQ(field->width(), 40);
    EXPECT_EQ(field->textBounds().x, 0);
    field->setText("a");
    EXPECT_EQ(field->width(), 10) << "the next text takes its own width";
}

TEST_F(SmartTextFieldTest, breaksAlignedLinesAtAWidthThatItGetsLater) {
    column->setWidth(60);
    const auto field = add("aaaa bbbb\na", "center"); // As long as its content at first.
    field->setWidthType(SizeType::FILL);
    column->prerenderTree();
    EXPECT_EQ(field->width(), 60);
    EXPECT_EQ(field->height(), 60);
}
