#include "game/ui/windows/IntroFirstScreen.h"

#include "display/Stage.h"
#include "display/Tween.h"
#include "game/core/Core.h"

namespace game::ui {

using display::FrameClock;

namespace {

constexpr double DELAY = 1;
constexpr double FADE_TIME = 1.5;
constexpr double DESCRIPTION_OFFSET = 40;

} // namespace

void IntroFirstScreen::initInstance() {
    isModal = true;
    animateShow = false;
    showBg = true;
    bgAlpha = 1;
    PopupContainer::initInstance();
    setSize(1720, 1080);
    setTouchable(false);
}

void IntroFirstScreen::createChildren() {
    PopupContainer::createChildren();
    _centralText = add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT, "intro.start_text");
    _centralText->center();
    _description = add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT, "intro.start_description");
    _description->place(toolkit::Anchor::CENTER, {.top = 2 * DESCRIPTION_OFFSET});
    for (const auto& text : {_centralText, _description})
        text->setAlpha(0);
}

void IntroFirstScreen::show(platform::Callback<void()> passed) {
    _passed = std::move(passed);
    _reading = core::Core::game().inputLocks().keepWaitingScreenAway();
    open();
}

void IntroFirstScreen::handleReadyForOpen() {
    PopupContainer::handleReadyForOpen();
    FrameClock::game().delayCall({this, &IntroFirstScreen::fadeIn}, DELAY);
}

void IntroFirstScreen::fadeIn() {
    FrameClock::game().tween(_centralText, FADE_TIME).fadeTo(1).onComplete({this, &IntroFirstScreen::inviteToTap});
}

void IntroFirstScreen::inviteToTap() {
    FrameClock::game().tween(_description, FADE_TIME).fadeTo(1).repeat(0).reverse();
    stage()->addEventListener(display::TouchEvent::TOUCH, {this, &IntroFirstScreen::handleTouch});
}

void IntroFirstScreen::handleTouch(display::TouchEvent& event) {
    if (event.touch().phase == display::TouchPhase::ENDED)
        pass();
}

void IntroFirstScreen::pass() {
    stage()->removeEventListener(display::TouchEvent::TOUCH, {this, &IntroFirstScreen::handleTouch});
    for (const auto& text : {_centralText, _description}) {
        FrameClock::game().removeTweens(text.get());
        text->setVisible(false);
    }
    _reading.release();
    std::exchange(_passed, nullptr)();
    if (_background)
        FrameClock::game().tween(_background, 1).delay(1).fadeTo(0).onComplete({this, &IntroFirstScreen::close});
    else
        close();
}

} // namespace game::ui
