#include "game/combat/players/CombatProgressBar.h"

#include "display/Tween.h"
#include "game/combat/animation/ManaTeaserController.h"
#include "game/ui/GameImage.h"
#include "platform/Numbers.h"

namespace game::combat {

using display::FrameClock;
using platform::toInt;
using ui::BitmapTextFormats;

namespace {

constexpr const char* HOLLOW = "combat.progressbar_bg";

// By layers of the players' view: the lines of all bars, the light on them, what is written.
constexpr int LINE_LAYER = 8;
constexpr int SHINE_LAYER = 9;
constexpr int TEXT_LAYER = 10;

constexpr double LABEL_MARGIN = 10;

constexpr double HINT_APPEAR_SECONDS = 0.2;
constexpr double HINT_STAY_SECONDS = 0.4;
constexpr double HINT_DISAPPEAR_SECONDS = 0.4;

} // namespace

CombatProgressBar::CombatProgressBar(const Keys& keys, bool fromLeftToRight)
    : ImageProgressBar(ui::textureOf(keys.line), ui::textureOf(HOLLOW), fromLeftToRight, true), _keys(keys),
      _isFromLeft(fromLeftToRight) {}

std::shared_ptr<display::DisplayObject> CombatProgressBar::createLineBar() {
    _line = std::static_pointer_cast<toolkit::SmartImage>(ImageProgressBar::createLineBar());
    _line->onLayer(LINE_LAYER);
    return _line;
}

void CombatProgressBar::createChildren() {
    ImageProgressBar::createChildren();
    _label = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_16_GRADIENT);
    _label->onLayer(TEXT_LAYER);
    valueUpdatedCallback = {this, &CombatProgressBar::followLine};
    moveCompleteHandler = {this, &CombatProgressBar::handleMoved};
}

void CombatProgressBar::destroy() {
    removeHint();
    ImageProgressBar::destroy();
}

void CombatProgressBar::showValue(int value, int newMaximum, double seconds) {
    _label->setText(std::to_string(value) + "/" + std::to_string(newMaximum));
    _label->setPosition(_isFromLeft ? LABEL_MARGIN : width() - LABEL_MARGIN - _label->width(),
        toInt((height() - _label->height()) / 2) + 1);
    const bool isScaleNew = std::exchange(maximum, newMaximum) != newMaximum;
    const int difference = value - toInt(currentValue());
    if (difference == 0 && seconds > 0) {
        if (isScaleNew)
            setDisplayedValue(displayedValue());
        return;
    }
    removeHint();
    if (seconds > 0) {
        showHint(difference);
        if (_teaserMinValue >= 0 && value < _teaserMinValue)
            ManaTeaserController::getInstance().deactivate();
    }
    moveTo(value, seconds);
}

/// What came is told over what it fills, what went over what it leaves; but never over the label.
bool CombatProgressBar::isHintToTheRight(int difference) const {
    const bool isOnFilledSide = difference > 0;
    const double filled = _line->width() * std::clamp((currentValue() + difference) / maximum, 0.0, 1.0);
    const double freeBesideLabel = filled - _label->width() - LABEL_MARGIN;
    return (isOnFilledSide && freeBesideLabel >= _hint->length()) != _isFromLeft;
}

void CombatProgressBar::showHint(int difference) {
    const auto& keys = difference > 0 ? _keys.increase : _keys.decrease;
    _hint = add<CombatProgressBarHint>(keys.bg, keys.spark);
    _hint->onLayer(TEXT_LAYER);
    _hint->setValue(difference);
    _hint->setToTheRight(isHintToTheRight(difference));
    _hint->setY(toInt((height() - _hint->height()) / 2));
    _hint->setAlpha(0);
    FrameClock::game().tween(_hint, HINT_APPEAR_SECONDS).fadeTo(1);
    followLine();
}

void CombatProgressBar::removeHint() {
    if (const auto old = std::exchange(_hint, nullptr))
        old->removeFromParent(true);
}

void CombatProgressBar::followLine() {
    // When hardly anything is left, the line ends below the label, which stays readable.
    if (_hint)
        _hint->setX(_isFromLeft ? std::max(lineEnd(), _label->x() + _label->width() - _hint->left())
                                : std::min(lineEnd(), _label->x() - _hint->right()));
    if (_shineArea)
        _shineArea->setClip({_isFromLeft ? 0 : lineOffsetX(), 0,
            _isFromLeft ? lineOffsetX() : _line->width() - lineOffsetX(), _line->height()});
}

void CombatProgressBar::handleMoved() {
    if (_hint)
        FrameClock::game()
            .tween(_hint, HINT_DISAPPEAR_SECONDS)
            .delay(HINT_STAY_SECONDS)
            .fadeTo(0)
            .onComplete({this, &CombatProgressBar::removeHint});
    checkTeaser();
}

void CombatProgressBar::addTeaser(int minValue) {
    _teaserMinValue = minValue;
    _shineArea = add<toolkit::SmartSprite>();
    _shineArea->setPosition(_line->x(), _line->y());
    _shineArea->setTouchable(false);
    _shineArea->onLayer(SHINE_LAYER);
    _shine = _shineArea->add<PictureShine>(_line);
    auto& teaser = ManaTeaserController::getInstance();
    teaser.registerActivateCallback({_shine.get(), &PictureShine::start});
    teaser.registerDeactivateCallback({_shine.get(), &PictureShine::stop});
}

void CombatProgressBar::checkTeaser() {
    if (_teaserMinValue < 0)
        return;
    if (currentValue() >= _teaserMinValue)
        ManaTeaserController::getInstance().activate();
    else
        ManaTeaserController::getInstance().deactivate();
}

display::Point CombatProgressBar::collectingGlobalPosition() const {
    return localToGlobal({lineEnd(), height() / 2});
}

} // namespace game::combat
