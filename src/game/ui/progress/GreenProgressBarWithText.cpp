#include "game/ui/progress/GreenProgressBarWithText.h"

#include "game/ui/GameImage.h"
#include "platform/Numbers.h"
#include "toolkit/component/HScale3Bar.h"

namespace game::ui {

void GreenProgressBarWithText::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::HScale3Bar>(textureOf("progressbar.bg"), -1, 1)->fillWidth().center().onLayer(1);
    _progressBar = add<toolkit::ImageProgressBar>(textureOf(_lineTextureKey));
    _progressBar->center().onLayer(2);
    _progressBar->moveTo(1); // Full, until there is a value.
    _progressBar->valueUpdatedCallback = {this, &GreenProgressBarWithText::updateText};
    _progressText = add<GameTextField>(BitmapTextFormats::MEDIUM_30_GRADIENT);
    _progressText->center().onLayer(3);
}

void GreenProgressBarWithText::showValue(int value, int maximum) {
    _progressBar->maximum = maximum;
    _progressBar->moveTo(value);
}

void GreenProgressBarWithText::animateTo(int newValue, double seconds, double delaySeconds) {
    if (newValue != platform::toInt(_progressBar->currentValue()))
        _progressBar->moveTo(newValue, seconds, delaySeconds);
}

void GreenProgressBarWithText::updateText(double shown) {
    if (shown >= _progressBar->maximum && !_maximumTextKey.empty())
        _progressText->setTextKey(_maximumTextKey);
    else
        _progressText->setText(
            std::to_string(platform::toInt(shown)) + "/" + std::to_string(platform::toInt(_progressBar->maximum)));
}

} // namespace game::ui
