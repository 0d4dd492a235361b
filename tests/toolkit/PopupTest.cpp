#include "tests/toolkit/DeviceTest.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/popup/PopupOrganizer.h"

using namespace toolkit;
using platform::create;
using platform::KeyEvent;

namespace {

class Window : public PopupContainer {
public:
    std::string* log = nullptr;
    void arrive(bool isReady) { setContentReady(isReady); }

protected:
    void initInstance() override {
        PopupContainer::initInstance();
        setSize(400, 300);
        _contentRect = display::Rectangle{0, 0, 400, 300};
    }
    void destroy() override {
        if (log)
            *log += "closed ";
        PopupContainer::destroy();
    }
};

class PopupOrganizerTest : public tests::DeviceTest {
protected:
    std::string log;

    void SetUp() override {
        const auto layer = create<SmartDisplayObjectContainer>();
        display->stage().addChild(layer);
        PopupOrganizer::init(layer);
    }
    void TearDown() override {
        PopupOrganizer::closeAll();
        DeviceTest::TearDown();
    }

    std::shared_ptr<Window> open() {
        auto popup = create<Window>();
        popup->log = &log;
        popup->open();
        run(1);
        return popup;
    }

    std::shared_ptr<ButtonComponent> buttonThatBuys(double width, double height) {
        const auto button = create<ButtonComponent>();
        button->setSize(width, height);
        button->addEventListener(ButtonComponent::TRIGGERED, {button.get(), [this] { log += "bought "; }});
        return button;
    }
};

} // namespace

TEST_F(PopupOrganizerTest, centresAndFollowsTheStage) {
    const auto popup = open();
    EXPECT_EQ(popup->x(), 660);
    EXPECT_EQ(popup->y(), 390);
    EXPECT_TRUE(popup->visible());
    window->resize(960, 540);
    run(0.1);
    EXPECT_EQ(StageSizeProcessor::width(), 1920);
    EXPECT_EQ(popup->x(), 760);
    popup->setSize(600, 300); // Another page of it.
    run(0.1);
    EXPECT_EQ(popup->x(), 660);
}

TEST_F(PopupOrganizerTest, closesTheTopOneByATapBesideItThatDoesNothingElse) {
    int taps = 0;
    display->stage().addEventListener(display::TouchEvent::TOUCH, [&](display::TouchEvent& event) {
        taps += event.touch().phase == display::TouchPhase::ENDED && !event.touch().isCancelled;
    });
    const auto below = open();
    const auto top = open();
    tap(860, 540);
    EXPECT_EQ(log, "");
    PopupOrganizer::ignoreRectAtClosePopup({0, 0, 50, 50});
    tap(10, 10);
    EXPECT_EQ(log, "");
    EXPECT_EQ(taps, 2);
    tap(100, 100);
    EXPECT_EQ(log, "closed ");
    EXPECT_EQ(taps, 2);
    EXPECT_FALSE(below->isDisposed());
}

TEST_F(PopupOrganizerTest, takesNoTapBeforeAnybodyCanHaveSeenIt) {
    for (const bool isAnimated : {true, false}) {
        log.clear();
        const auto popup = create<Window>();
        popup->log = &log;
        popup->animateShow = isAnimated;
        popup->addChild(buttonThatBuys(400, 300));
        popup->open();
        tap(860, 540);
        tap(100, 100);
        EXPECT_EQ(log, "");
        run(0.2);
        tap(860, 540);
        EXPECT_EQ(log, "bought ");
        tap(100, 100);
        EXPECT_EQ(log, "bought closed ");
    }
}

TEST_F(PopupOrganizerTest, opensOverAFingerThatThenPressesNothingBelow) {
    const auto button = buttonThatBuys(200, 100);
    display->stage().addChildAt(button, 0);
    press(50, 50);
    const auto popup = open();
    release(50, 50);
    EXPECT_EQ(log, "");
}

TEST_F(PopupOrganizerTest, theSecondTapOfTwoUsesNothingThatLayBelowWhatTheFirstHasClosed) {
    display->stage().addChildAt(buttonThatBuys(1720, 1080), 0);
    open();
    tap(100, 100);
    tap(130, 90);
    EXPECT_EQ(log, "closed ");
    tap(300, 100);
    EXPECT_EQ(log, "closed bought ") << "who goes on elsewhere means it";

    log.clear();
    const auto popup = open();
    popup->add<ButtonComponent>()->setSize(400, 300);
    run(0.1);
    tap(860, 540);
    run(0.5);
    popup->close(); // The server has answered.
    tap(860, 540);
    EXPECT_EQ(log, "closed ");
    run(0.3);
    tap(860, 540);
    EXPECT_EQ(log, "closed bought ");
}

TEST_F(PopupOrganizerTest, keepsTheBackKeyFromAllBelowWhileAnythingIsOpen) {
    int backs = 0;
    display->stage().addEventListener(KeyEvent::DOWN, [&] { ++backs; });
    const auto popup = open();
    popup->isModal = true;
    press(platform::Key::BACK);
    EXPECT_EQ(log, "");
    popup->isModal = false;
    press(platform::Key::BACK);
    EXPECT_EQ(log, "closed ");
    EXPECT_EQ(backs, 0);
    press(platform::Key::BACK);
    EXPECT_EQ(backs, 1);
}

TEST_F(PopupOrganizerTest, forgetsPopupsThatGoWithoutBeingClosed) {
    const auto popup = create<Window>();
    popup->showBg = true;
    popup->open();
    run(1);
    popup->dispose();
    EXPECT_TRUE(PopupOrganizer::hasOpenObjects()) << "its background fades";
    run(0.5);
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects());
}

TEST_F(PopupOrganizerTest, opensWhatCameBeforeThereWasALayer) {
    PopupOrganizer::init(nullptr);
    const std::weak_ptr<Window> early = open(); // Nobody else holds it.
    ASSERT_FALSE(early.expired());
    SetUp();
    run(1);
    EXPECT_NE(early.lock()->parent(), nullptr);
}

TEST_F(PopupOrganizerTest, whatIsStillWaitingWhenASessionEndsDoesNotOpenInTheNext) {
    std::weak_ptr<Window> late;
    {
        const auto popup = create<Window>();
        popup->arrive(false);
        popup->open();
        late = popup;
    }
    EXPECT_FALSE(late.expired()) << "nobody else holds it";
    display::FrameClock::game().purge();
    PopupOrganizer::closeAll();
    EXPECT_TRUE(late.expired());
}

TEST_F(PopupOrganizerTest, waitsForContentButNotForever) {
    const auto open = [](bool isReady) { // And nobody holds it.
        const auto popup = create<Window>();
        popup->arrive(isReady);
        popup->open();
        return std::weak_ptr(popup);
    };
    const auto popup = open(false);
    run(5);
    EXPECT_EQ(popup.lock()->parent(), nullptr);
    run(6);
    EXPECT_NE(popup.lock()->parent(), nullptr);

    display->loseContext();
    const auto next = open(true);
    EXPECT_EQ(next.lock()->parent(), nullptr);
    run(0.1);
    EXPECT_NE(next.lock()->parent(), nullptr) << "it opens as soon as there is a GPU again";
}
