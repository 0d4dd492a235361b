#include "tests/toolkit/DeviceTest.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"
#include "toolkit/component/groups/scrollable/VelocityScroller.h"
#include "toolkit/component/groups/scrollable/VelocityTracker.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

#include <cmath>

using namespace toolkit;
using display::Texture;
using platform::create;

TEST(VelocityTracker, judgesByTheLastTenthOfASecond) {
    VelocityTracker tracker;
    EXPECT_EQ(tracker.getVelocity(0), 0);
    const double times[] = {0, 0.016, 0.033};
    for (int i = 0; i < 3; ++i)
        tracker.addPoint(times[i], i * 10);
    EXPECT_NEAR(tracker.getVelocity(0.04), 615.5, 0.1);
    tracker.addPoint(0.05, 500);
    EXPECT_NEAR(tracker.getVelocity(0.06), 615.5, 0.1) << "the last place is that of a finger which rolls off";
    EXPECT_EQ(tracker.getVelocity(0.151), 0) << "it rested";

    for (int i = 0; i < 50; ++i) // Then it turns round: what was before is forgotten.
        tracker.addPoint(0.2 + i * 0.01, -i * 3);
    EXPECT_NEAR(tracker.getVelocity(0.7), -300, 0.1);
}

namespace {

class List : public VerticalScrollableGroup {
public:
    void turnWheel(int steps) { scroller->handleWheel(steps); }
};

/// A list of 40 rows, 100 high each, in a window of 400 x 600 at 200, 100. The finger moves once a frame.
class ScrollTest : public tests::DeviceTest {
protected:
    std::shared_ptr<List> list;
    std::shared_ptr<VerticalGroup> column;
    std::string tapped;

    void SetUp() override {
        const auto screen = create<SimpleGroup>();
        screen->setSize(1720, 1080);
        display->stage().addChild(screen);
        list = screen->add<List>();
        list->setSize(400, 600);
        list->margin().setTo(200, 0, 100, 0);
        column = create<VerticalGroup>();
        column->setIgnoreInvisible(false);
        column->setWidthType(SizeType::FILL);
        list->addContentObject(column);
        addRows(40);
        run(0.1);
    }
    void addRows(int count) {
        for (int i = 0; i < count; ++i) {
            const auto row = column->add<ButtonComponent>();
            row->setWidthType(SizeType::FILL);
            row->setHeight(100);
            row->addEventListener(
                ButtonComponent::TRIGGERED, {row.get(), [this, i] { tapped += std::to_string(i) + " "; }});
        }
    }

    void frame() { loop.advance(FRAME); }
    /// Sends the finger there and lets the frame come that sees it.
    void finger(std::string_view type, double y, double x = 300) {
        platform::PointerEvent event(type, x / 2, y / 2);
        event.isFinger = true;
        window->dispatchEvent(event);
        frame();
    }
    /// One step in each frame.
    void drag(double from, std::initializer_list<double> steps) {
        finger(platform::PointerEvent::DOWN, from);
        for (const double step : steps)
            finger(platform::PointerEvent::MOVE, from += step);
        finger(platform::PointerEvent::UP, from);
    }
    int shownRows() const {
        int count = 0;
        for (const auto& row : column->children())
            count += row->visible();
        return count;
    }

    static constexpr int64_t FRAME = 20;
};

} // namespace

TEST_F(ScrollTest, followsTheFingerFromTheMoveThatMeansIt) {
    finger(platform::PointerEvent::DOWN, 500);
    const struct {
        double y;
        double offset;
    } moves[] = {
        {496, 0},
        {492, 0},  // It may still be a tap.
        {488, -4}, // 12 pixels: from here on the content sticks to the finger.
        {388, -104},
        {300, -192},
        {340, -152},
        {50, -442}, // It has left the list and goes on.
        {1000, 0},  // The content never leaves its ends, and follows at once when the finger turns round.
        {950, -50},
    };
    for (const auto& [y, offset] : moves) {
        finger(platform::PointerEvent::MOVE, y);
        EXPECT_EQ(list->scrollOffset(), offset) << "finger at " << y;
    }
    run(0.2); // It rests: the list stays where it is.
    EXPECT_EQ(list->scrollOffset(), -50);
    finger(platform::PointerEvent::UP, 950);
    run(1);
    EXPECT_EQ(list->scrollOffset(), -50);
    EXPECT_EQ(tapped, "");
}

TEST_F(ScrollTest, whatFitsTakesNoTapFromItsRows) {
    column->removeAllChildren(true);
    addRows(3);
    run(0.1);
    drag(250, {14});
    EXPECT_EQ(tapped, "1 ");
}

TEST_F(ScrollTest, aTapStaysATapAndADragIsNone) {
    drag(450, {-4, -4, 5});
    EXPECT_EQ(tapped, "3 ");
    EXPECT_EQ(list->scrollOffset(), 0);
    drag(450, {-4, -4, -4, 12}); // Released on the row on which it began.
    EXPECT_EQ(tapped, "3 ");
    run(2);
    list->setScrollProgress(0);
    finger(platform::PointerEvent::DOWN, 450);
    finger(platform::PointerEvent::UP, 450);
    EXPECT_EQ(tapped, "3 3 ") << "the next tap is a tap again";
}

TEST_F(ScrollTest, runsOnWhenTheFingerLeavesInFullMotion) {
    drag(600, {-24.5, -24.5, -24.5, -24.5, -24.5, -24.5}); // 1225 pixels a second: it takes a second to rest.
    const double released = list->scrollOffset();
    std::vector<double> offsets;
    for (int i = 0; i < 11; ++i) {
        run(0.1);
        offsets.push_back(list->scrollOffset() - released);
    }
    // The velocity falls by the cube of what is left of the second, so the way left falls by its fourth power.
    const double way = 1225 / 4.0;
    for (size_t i = 0; i < 9; ++i)
        EXPECT_NEAR(offsets[i], -way * (1 - std::pow(0.9 - double(i) * 0.1, 4)), 15) << i;
    EXPECT_NEAR(offsets[10], offsets[9], 0.01) << "it rests";

    drag(600, {-50, -50, -50});
    run(0.1);
    const double caught = list->scrollOffset();
    finger(platform::PointerEvent::DOWN, 500);
    const double held = list->scrollOffset();
    run(0.5);
    EXPECT_EQ(list->scrollOffset(), held) << "a touch holds it";
    EXPECT_NEAR(held, caught, 60);
    finger(platform::PointerEvent::UP, 500);
    EXPECT_EQ(tapped, "") << "it only stopped the list";
    finger(platform::PointerEvent::DOWN, 500);
    finger(platform::PointerEvent::UP, 500);
    EXPECT_NE(tapped, "");

    drag(200, {100, 100, 100, 100, 100});
    run(3);
    EXPECT_EQ(list->scrollOffset(), 0) << "it ends at its end";
    tapped.clear();
    drag(200, {100, 100, 100, 100, 100});
    finger(platform::PointerEvent::DOWN, 150);
    finger(platform::PointerEvent::UP, 150);
    EXPECT_EQ(tapped, "0 ") << "at its end it can be used at once";
}

TEST_F(ScrollTest, stepsWithWheelAndArrows) {
    const auto up = create<ButtonComponent>(), down = create<ButtonComponent>();
    list->setArrows(up, down);
    down->dispatchEventWith(ButtonComponent::TRIGGERED);
    run(0.4);
    EXPECT_EQ(list->scrollOffset(), -200);
    EXPECT_EQ(up->alpha(), 1);
    down->dispatchEventWith(ButtonComponent::TRIGGERED);
    run(0.1);
    down->dispatchEventWith(ButtonComponent::TRIGGERED); // What is left of the first is done with the second.
    run(0.4);
    EXPECT_NEAR(list->scrollOffset(), -600, 1);
    list->setScrollProgress(1);
    EXPECT_EQ(list->scrollOffset(), -3400);
    EXPECT_EQ(down->alpha(), 0.5);
    EXPECT_FALSE(down->touchable());
    up->dispatchEventWith(ButtonComponent::TRIGGERED);
    run(0.4);
    EXPECT_EQ(list->scrollOffset(), -3200);

    // Under the mouse alone a wheel turns the list.
    const auto turnWheel = [&](double mouseX) {
        platform::PointerEvent hover(platform::PointerEvent::MOVE, mouseX / 2, 150);
        window->dispatchEvent(hover);
        frame();
        list->turnWheel(-1);
        run(0.4);
    };
    turnWheel(300);
    EXPECT_EQ(list->scrollOffset(), -3233);
    turnWheel(900);
    EXPECT_EQ(list->scrollOffset(), -3233);
    list->setScrollOffset(-3200);

    list->setScrollable(false);
    up->dispatchEventWith(ButtonComponent::TRIGGERED);
    drag(300, {50, 50});
    run(0.4);
    EXPECT_EQ(list->scrollOffset(), -3200);
}

TEST_F(ScrollTest, drawsAndTouchesOnlyWhatIsInTheWindow) {
    EXPECT_EQ(shownRows(), 6);
    list->setScrollOffset(-250);
    EXPECT_EQ(shownRows(), 7);
    EXPECT_FALSE(column->childAt(1)->visible());
    tap(300, 110);
    EXPECT_EQ(tapped, "2 ");
    tap(300, 710); // The seventh row goes on below the window.
    tap(300, 90);
    EXPECT_EQ(tapped, "2 ");

    addRows(1);
    run(0.1);
    EXPECT_EQ(shownRows(), 7);
    EXPECT_EQ(list->scrollOffset(), -250);
    column->addOrRemoveItems(nullptr, 8); // The list is shorter than where it stood.
    run(0.1);
    EXPECT_EQ(list->scrollOffset(), -200);
    column->addOrRemoveItems(nullptr, 2);
    run(0.1);
    EXPECT_EQ(list->scrollOffset(), 0);
    list->setVAlign(VerticalAlign::CENTER);
    EXPECT_EQ(list->scrollOffset(), 200);
    run(0.1);
    drag(300, {50, 50});
    EXPECT_EQ(list->scrollOffset(), 200);
}

TEST_F(ScrollTest, keepsInMindWhereToScrollUntilItHasItsSize) {
    const struct {
        void (*ask)(BaseScrollableGroup& strip);
        double offset;
    } cases[] = {
        {[](auto& strip) { strip.scrollTo(0.5); }, -250},
        {[](auto& strip) { strip.scrollTo(7); }, -500},
        {[](auto& strip) { strip.scrollToPosition(610); }, -360},
        {[](auto& strip) { strip.scrollToPosition(100); }, 0},
    };
    for (const auto& [ask, offset] : cases) {
        const auto strip = create<HorizontalScrollableGroup>();
        strip->setSize(500, 100);
        ask(*strip);
        strip->updateSize();
        EXPECT_EQ(strip->scrollOffset(), 0) << "still nothing to scroll";
        const auto content = create<SimpleGroup>();
        content->setSize(1000, 100);
        strip->addContentObject(content);
        strip->updateSize();
        EXPECT_EQ(strip->scrollOffset(), offset);
        ask(*strip);
        EXPECT_EQ(strip->scrollOffset(), offset);
    }
}

TEST_F(ScrollTest, goesToARowThatHasOnlyJustCome) {
    column->removeAllChildren(true);
    addRows(3);
    run(0.1);
    addRows(40);
    list->scrollToPosition(2000);
    EXPECT_EQ(list->scrollOffset(), -1700);
}

TEST_F(ScrollTest, theScrollBarLeadsAndFollows) {
    class Bar : public VScrollbar {
    public:
        double handleY() const { return handle->y(); }

    protected:
        using VScrollbar::VScrollbar;
    };
    const auto bar =
        list->parent()->add<Bar>(Texture::fromColor(20, 100, 0xFF404040), Texture::fromColor(20, 60, 0xFFFFFFFF), 40);
    bar->setHeight(400);
    bar->margin().setTo(800, 0, 100, 0);
    list->setVScrollbar(bar);
    run(0.1);
    EXPECT_EQ(bar->handleY(), 40);
    list->setScrollProgress(1);
    EXPECT_EQ(bar->handleY(), 300);

    press(810, 300); // 200 below its top.
    EXPECT_EQ(list->scrollProgress(), 0.5);
    move(900, 800); // The finger may leave it.
    EXPECT_EQ(list->scrollProgress(), 1);
    release(900, 800);
    tap(810, 110); // Its upper end is an arrow.
    run(0.4);
    EXPECT_EQ(list->scrollOffset(), -3200);
}

TEST_F(ScrollTest, aDragThatWasInterruptedDoesNotGoOnUnderTheNextFinger) {
    finger(platform::PointerEvent::DOWN, 500);
    finger(platform::PointerEvent::MOVE, 480);
    display->touches().cancel();
    finger(platform::PointerEvent::DOWN, 150, 1000); // Beside the list.
    finger(platform::PointerEvent::MOVE, 160, 1000);
    EXPECT_EQ(list->scrollOffset(), -20);
}
