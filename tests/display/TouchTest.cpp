#include "display/Image.h"
#include "display/Stage.h"
#include "display/TouchProcessor.h"

#include <gtest/gtest.h>

using namespace display;
using platform::create;

namespace {

// A stage of 100 x 100 with a panel at 10, 10 that holds two buttons of 20 x 20 side by side, at 20 and 50.
class TouchTest : public testing::Test {
protected:
    TouchTest() {
        panel->setPosition(10, 10);
        panel->add<Quad>(80, 80);
        left = panel->add<Quad>(20, 20);
        left->setPosition(10, 10);
        right = panel->add<Quad>(20, 20);
        right->setPosition(40, 10);
        listen("L", *left);
        listen("R", *right);
        listen("P", *panel);
        listen("S", *stage);
    }

    // Notes who hears of which phase; in small letters, whom the touch has left.
    void listen(const std::string& name, DisplayObject& object) {
        object.addEventListener(TouchEvent::TOUCH, [this, name, &object](platform::Event& event) {
            auto* touch = static_cast<TouchEvent&>(event).touchOn(object);
            heard += touch ? name + "bmeih"[int(touch->phase)] : std::string(1, char(std::tolower(name[0])));
            heard += touch && touch->isCancelled ? "! " : " ";
            if (touch && act)
                act(name, *touch);
        });
    }

    std::string after(std::initializer_list<std::pair<TouchPhase, Point>> steps) {
        heard.clear();
        for (const auto& [phase, position] : steps)
            touches.add(phase, position);
        touches.process();
        return heard;
    }

    static constexpr Point LEFT{25, 25};
    static constexpr Point RIGHT{55, 25};
    static constexpr Point NOWHERE{1, 1};
    static constexpr auto BEGAN = TouchPhase::BEGAN;
    static constexpr auto MOVED = TouchPhase::MOVED;
    static constexpr auto ENDED = TouchPhase::ENDED;
    static constexpr auto HOVER = TouchPhase::HOVER;

    std::shared_ptr<Stage> stage = create<Stage>(100, 100);
    std::shared_ptr<Sprite> panel = stage->add<Sprite>();
    std::shared_ptr<Quad> left;
    std::shared_ptr<Quad> right;
    TouchProcessor touches{*stage};
    std::string heard;
    std::function<void(const std::string&, Touch&)> act;
};

} // namespace

TEST_F(TouchTest, staysWithItsTargetFromPressToRelease) {
    EXPECT_EQ(after({{BEGAN, LEFT}, {MOVED, RIGHT}}), "Lb Pb Sb Lm Pm Sm ");
    left->removeFromParent();
    EXPECT_EQ(after({{ENDED, NOWHERE}}), "Le Pe Se ") << "the road is that of the press, whatever left the stage since";
    EXPECT_EQ(after({{MOVED, LEFT}, {ENDED, LEFT}}), "") << "nobody knows this touch";
    EXPECT_EQ(after({{BEGAN, NOWHERE}, {ENDED, NOWHERE}}), "Sb Se ");
    EXPECT_EQ(after({{BEGAN, {-5, 5}}, {ENDED, {5, 5}}}), "") << "beside the stage";
}

TEST_F(TouchTest, aHoverTellsWhomItLeaves) {
    EXPECT_EQ(after({{HOVER, LEFT}, {HOVER, LEFT}}), "Lh Ph Sh Lh Ph Sh ");
    EXPECT_EQ(after({{HOVER, RIGHT}}), "l Rh Ph Sh ");
    EXPECT_EQ(after({{HOVER, {-1, -1}}}), "r p s ");
    EXPECT_EQ(after({{HOVER, LEFT}, {BEGAN, RIGHT}}), "Lh Ph Sh l Rb Pb Sb ");
}

TEST_F(TouchTest, theCancelledMarkIsSharedAndEndsWithTheTouch) {
    act = [](const std::string& name, Touch& touch) { touch.isCancelled |= name == "L" && touch.phase == ENDED; };
    EXPECT_EQ(
        after({{BEGAN, LEFT}, {ENDED, LEFT}, {HOVER, LEFT}, {BEGAN, LEFT}}), "Lb Pb Sb Le Pe! Se! Lh Ph Sh Lb Pb Sb ");
}

TEST_F(TouchTest, anInjectedHoverTakesTheTouchAwayFromAPressedControl) {
    after({{BEGAN, LEFT}, {MOVED, LEFT}});
    EXPECT_EQ(after({{HOVER, {}}}), "l p Sh ");
    EXPECT_EQ(after({{MOVED, LEFT}, {ENDED, LEFT}}), "Sm Se ") << "stage listeners still follow the finger";
    EXPECT_EQ(after({{BEGAN, LEFT}}), "Lb Pb Sb ");
}

TEST_F(TouchTest, cancellingEndsThePressAndForgetsWhatWaits) {
    after({{BEGAN, LEFT}});
    heard.clear();
    touches.add(MOVED, RIGHT);
    touches.cancel();
    EXPECT_EQ(heard, "Li! Pi! Si! ");
    EXPECT_EQ(after({{MOVED, RIGHT}, {ENDED, RIGHT}}), "");

    act = [this](const std::string& name, Touch&) {
        if (name == "S")
            act = nullptr, touches.cancel(), touches.add(HOVER, RIGHT);
    };
    EXPECT_EQ(after({{BEGAN, LEFT}, {MOVED, LEFT}}), "Lb Pb Sb Li! Pi! Si! Rh Ph Sh ") << "from inside a listener";
}

TEST_F(TouchTest, passesThroughWhatTakesNoTouches) {
    right->setPosition(10, 10); // Over the left one.
    const struct {
        const char* what;
        std::function<void()> change;
        const char* expected;
    } cases[] = {
        {"the upper one", [] {}, "Rb Pb Sb "},
        {"not touchable", [this] { right->setTouchable(false); }, "Lb Pb Sb "},
        {"invisible", [this] { right->setTouchable(true), right->setVisible(false); }, "Lb Pb Sb "},
        {"wholly transparent", [this] { right->setVisible(true), right->setAlpha(0); }, "Lb Pb Sb "},
        {"turned away", [this] { right->setAlpha(1), right->setRotation(3.14159265); }, "Lb Pb Sb "},
        {"a child's container", [this] { panel->setTouchable(false); }, "Sb "},
        {"the whole stage", [this] { stage->setTouchable(false); }, ""},
    };
    for (const auto& [what, change, expected] : cases) {
        change();
        EXPECT_EQ(after({{BEGAN, LEFT}}), expected) << what;
        touches.cancel();
    }
}
