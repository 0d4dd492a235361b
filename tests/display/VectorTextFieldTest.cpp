#include "display/VectorTextField.h"

#include "display/VectorFont.h"
#include "platform/Error.h"

#include <gtest/gtest.h>

using namespace display;
using platform::create;

namespace {

class VectorTextFieldTest : public testing::Test {
protected:
    VectorTextFieldTest() {
        field->setFormat({.size = 10, .leading = 2});
        field->setMultiline(true);
        field->setWordWrap(true);
    }

    std::shared_ptr<VectorTextField> field = create<VectorTextField>(100, 60);
};

} // namespace

TEST_F(VectorTextFieldTest, scrollsByWholeLinesUpToTheLastOne) {
    field->setText("1\n2\n3\n4\n5\n6\n7\n8\n9\n10");
    EXPECT_EQ(field->lineCount(), 10);
    const int last = field->lastFirstLine();
    EXPECT_EQ(last, 7) << "four lines of 11.6 with gaps of 2 have room in 60";
    field->setFirstLine(99);
    EXPECT_EQ(field->firstLine(), last);
    field->appendText("\na long line that breaks into more than one of them");
    EXPECT_GT(field->lineCount(), 11);
    EXPECT_EQ(field->firstLine(), last) << "what is read does not move away";
    field->setHeight(1000);
    EXPECT_EQ(field->lastFirstLine(), 1);
    EXPECT_EQ(field->firstLine(), 1);
}

TEST_F(VectorTextFieldTest, growsAwayFromTheEdgeThatIsFixed) {
    const struct {
        const char* edge;
        double share;
    } cases[] = {{"left", 0}, {"center", 0.5}, {"right", 1}};
    field->setWordWrap(false);
    for (const auto& [edge, share] : cases) {
        field->setAutoSize("none");
        field->setX(200);
        field->setWidth(100);
        field->setText("a");
        field->setAutoSize(edge);
        field->setText("a text that is much longer than it was");
        EXPECT_GT(field->width(), 150);
        EXPECT_NEAR(field->x() + field->width() * share, 200 + 100 * share, 1e-9) << edge;
    }
    field->setWordWrap(true);
    field->setWidth(100);
    EXPECT_EQ(field->width(), 100) << "with word wrap it grows down alone";
    EXPECT_GT(field->height(), 24);
}

TEST_F(VectorTextFieldTest, drawsItsColoursIntoAPictureOfTheBox) {
    field->setText("\u2588\r\u2588\nx"); // Full blocks; a carriage return takes no room.
    field->setFormat({.size = 10, .color = 0xFF0000}, 2, 3);
    const auto picture = field->drawText();
    EXPECT_EQ(picture.width, 100);
    EXPECT_EQ(picture.height, 60);
    const auto at = [&](int x, int y) { return std::vector<int>(picture.at(x, y), picture.at(x, y) + 4); };
    EXPECT_EQ(at(3, 6), (std::vector{0, 0, 0, 255}));
    EXPECT_EQ(at(11, 6), (std::vector{255, 0, 0, 255}));
    EXPECT_EQ(at(30, 6), (std::vector{0, 0, 0, 0}));
}

TEST(VectorFont, refusesWhatIsNoFont) {
    EXPECT_THROW(VectorFont::registerFont("broken", "no font at all"), platform::Error);
    EXPECT_NE(VectorFont::find("broken"), nullptr) << "the system's stands in";
}
