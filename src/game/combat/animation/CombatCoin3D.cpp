/*
 * Shows a coin toss as a set of tweens that all start together in playRotateToSide() and are kept
 * in step only by their durations and delays. The turn runs through setRotationY(), which picks
 * the visible side for each angle, so no other code swaps the textures. The caption comes as the
 * coin settles, then the whole popup fades and the callback is called.
 */
#include "game/combat/animation/CombatCoin3D.h"

#include "display/Tween.h"
#include "game/combat/animation/CombatSounds.h"
#include "game/ui/GameImage.h"
#include "game/ui/Glint.h"
#include "platform/Numbers.h"
#include "toolkit/component/ScaleImage.h"

namespace game::combat {

using display::FrameClock;
using display::TransitionFunctions;
using platform::toInt;
using ui::BitmapTextFormats;
using ui::degrees;
using ui::radians;

namespace {

constexpr const char* FIRST_SIDE = "combat.coin.side_1";
constexpr const char* SECOND_SIDE = "combat.coin.side_2";

constexpr double COIN_Y = -50;
constexpr double CAPTION_GAP = 4;
constexpr double CAPTION_MARGIN = 36;

constexpr double START_Z = -250;
constexpr double START_TILT_DEGREES = 20;
constexpr double START_TURN_DEGREES = 15;

constexpr double APPEAR_SECONDS = 0.16;
constexpr double FALL_SECONDS = 1.6;
// The caption is fully seen at 1.4 + 0.2 = 1.6 seconds, just as the fall ends. It can then be read
// for 0.9 seconds before the coin leaves at 2.5.
constexpr double CAPTION_AT_SECONDS = 1.4;
constexpr double CAPTION_FADE_SECONDS = 0.2;
constexpr double LEAVE_AT_SECONDS = 2.5;
constexpr double LEAVE_SECONDS = 0.3;

constexpr double HIGHLIGHT_SIZE_DEGREES = 30;
constexpr double HIGHLIGHT_INTENSITY = 0.4;

} // namespace

CombatCoin3D::CombatCoin3D() {
    isModal = true;
    needShowWaitingScreenWhenNotReady = false;
}

void CombatCoin3D::initInstance() {
    GamePopupContainer::initInstance();
    setSize(0, 0);
}

void CombatCoin3D::createChildren() {
    GamePopupContainer::createChildren();
    setTouchable(false);
    _firstSide = ui::textureOf(FIRST_SIDE);
    _secondSide = ui::textureOf(SECOND_SIDE);

    _space = add<display::Container3D>();
    _space->setY(COIN_Y);
    _side = _space->add<toolkit::TintImage>(_firstSide);
    // Centred on the origin of _space, so that the coin turns about its middle and not about a
    // corner.
    _side->setPosition(-toInt(_side->width() / 2), -toInt(_side->height() / 2));

    _caption = add<toolkit::SimpleGroup>();
    _caption->add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill(); // Stones lie behind it.
    _captionText = _caption->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_46_WHITE);
    _captionText->center().margin().setTo(CAPTION_MARGIN, CAPTION_MARGIN, 0, 0);
    _caption->setAlpha(0);
}

double CombatCoin3D::rotationY() const {
    return _space->rotationY();
}

void CombatCoin3D::setRotationY(double angle) {
    _space->setRotationY(angle);
    // Read back rather than taken from the argument: the test below needs an angle within half a
    // turn of zero, and a raw 360 would give the second side.
    const double turned = degrees(_space->rotationY());
    _side->setTexture(turned > -90 && turned <= 90 ? _firstSide : _secondSide);
    _side->setTintAmount(HIGHLIGHT_INTENSITY * ui::glintAt(turned, HIGHLIGHT_SIZE_DEGREES));
}

void CombatCoin3D::playRotateToSide(bool toFirstSide, platform::Callback<void()> completeCallback) {
    auto& clock = FrameClock::game();
    // The starting pose, out of place in depth, tilted and turned. The tweens below bring each of
    // these values to zero, where the coin lies flat to the viewer.
    _space->setZ(START_Z);
    _space->setAlpha(0);
    _space->setRotationX(radians(START_TILT_DEGREES));
    _space->setRotation(radians(START_TURN_DEGREES));

    clock.tween(_space, APPEAR_SECONDS).fadeTo(1);
    clock.tween(_space, FALL_SECONDS, TransitionFunctions::coinFall)
        .animate(&display::Container3D::z, &display::Container3D::setZ, 0);
    clock.tween(_space, FALL_SECONDS).rotateTo(0);
    clock.tween(_space, FALL_SECONDS, TransitionFunctions::coinRotation)
        .animate(&display::Container3D::rotationX, &display::Container3D::setRotationX, 0);

    // One and a half turns; the angle itself is kept within one.
    const double from = toFirstSide ? -180 : 0;
    // The coin starts on the other side and ends on the wanted one. For the first side, -180 to
    // 360 is 540 degrees and ends at a full turn, which is the same as 0. For the second, 0 to
    // -540 ends half a turn away from it.
    const double to = toFirstSide ? 360 : -540;
    // The start is given as a fixed value, not read from rotationY(), so the length of the turn
    // does not depend on how the coin stood before.
    clock.tween(this, FALL_SECONDS, TransitionFunctions::coinRotation)
        .animate([from] { return radians(from); }, [this](double angle) { setRotationY(angle); }, radians(to));

    // The fade ends, and the callback comes, at 2.5 + 0.3 = 2.8 seconds.
    clock.tween(this, LEAVE_SECONDS).delay(LEAVE_AT_SECONDS).fadeTo(0).onComplete(std::move(completeCallback));
    clock.delayCall({this, [this, toFirstSide] { showCaption(toFirstSide); }}, CAPTION_AT_SECONDS);
    CombatSounds::play("coin_flip");
}

void CombatCoin3D::showCaption(bool isFirstSide) {
    // The texture keys of the sides serve as text keys too, so each must exist in both places.
    _captionText->setTextKey(isFirstSide ? FIRST_SIDE : SECOND_SIDE);
    // The new text changes the width, which the next line needs for centring.
    _caption->updateSize();
    // Just below the coin: with a side 200 high, y is -50 + 100 + 4 = 54.
    _caption->setPosition(-toInt(_caption->width() / 2), COIN_Y + toInt(_side->height() / 2) + CAPTION_GAP);
    FrameClock::game().tween(_caption, CAPTION_FADE_SECONDS).fadeTo(1);
}

} // namespace game::combat
