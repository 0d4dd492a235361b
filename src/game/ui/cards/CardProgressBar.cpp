#include "game/ui/cards/CardProgressBar.h"

#include "display/Tween.h"
#include "game/ui/GameImage.h"
#include "platform/Numbers.h"

namespace game::ui {

using display::FrameClock;

namespace {

constexpr double WIDTH = 209;
constexpr double TEXT_WIDTH = 185;
constexpr uint32_t UPGRADE_AVAILABLE_COLOR = 0x88CA2A;
constexpr double TEXT_SECONDS = 1.2;
constexpr double TEXT_FADE_SECONDS = 0.2;

} // namespace

void CardProgressBar::createChildren() {
    SimpleGroup::createChildren();
    _cover = add<toolkit::ImageProgressBar>(textureOf("spell_card.progressbar_fill"), nullptr, false);
    _cover->center().onLayer(5);
    _cover->valueUpdatedCallback = {this, &CardProgressBar::showMissing};

    _upgradeAvailableBar = add<toolkit::HScale3Bar>(textureOf("spell_card.progressbar"), -1, 1);
    _upgradeAvailableBar->center().onLayer(6);
    _upgradeAvailableBar->setWidth(WIDTH);
    _upgradeAvailableBar->setColor(UPGRADE_AVAILABLE_COLOR);
    _upgradeAvailableBar->setVisible(false);

    _countText = add<AutoFitTextField>(TEXT_WIDTH, BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _countText->center().onLayer(7);
    _upgradeAvailableText =
        add<AutoFitTextField>(TEXT_WIDTH, BitmapTextFormats::MEDIUM_30_WHITE_LEFT, "user.items.upgrade_available");
    _upgradeAvailableText->center().onLayer(7);
    _upgradeAvailableText->setAlpha(0);
}

void CardProgressBar::moveTo(int count, double seconds, platform::Callback<void()> completeCallback) {
    resetTexts();
    if (count >= _cover->maximum && _isTextAnimated)
        _textChange = FrameClock::game().delayCall({this, &CardProgressBar::changeText}, TEXT_SECONDS);
    _cover->moveCompleteHandler = std::move(completeCallback);
    _cover->moveTo(_cover->maximum - count, seconds);
}

void CardProgressBar::showMissing(double missing) {
    const int required = platform::toInt(_cover->maximum);
    const int count = platform::toInt(required - missing);
    _upgradeAvailableBar->setVisible(count >= required);
    _countText->setText(std::to_string(count) + "/" + std::to_string(required));
}

void CardProgressBar::showMax() {
    resetTexts();
    _cover->moveCompleteHandler = nullptr;
    _cover->maximum = 1;
    _cover->moveTo(1);
    _upgradeAvailableBar->setVisible(false);
    _countText->setTextKey("user.items.maximum_level");
}

void CardProgressBar::resetTexts() {
    _textChange.stop();
    for (const auto& text : {_countText, _upgradeAvailableText})
        FrameClock::game().removeTweens(text.get());
    _countText->setAlpha(1);
    _upgradeAvailableText->setAlpha(0);
}

void CardProgressBar::changeText() {
    if (!_upgradeAvailableBar->visible() || !_isTextAnimated)
        return;
    const bool isCountNext = _countText->alpha() == 0;
    FrameClock::game().tween(_countText, TEXT_FADE_SECONDS).fadeTo(isCountNext ? 1 : 0);
    FrameClock::game().tween(_upgradeAvailableText, TEXT_FADE_SECONDS).fadeTo(isCountNext ? 0 : 1);
    _textChange = FrameClock::game().delayCall({this, &CardProgressBar::changeText}, TEXT_SECONDS);
}

} // namespace game::ui
