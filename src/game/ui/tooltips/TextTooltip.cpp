/*
 * Shows one centred text that keeps its own width up to a limit.
 */
#include "game/ui/tooltips/TextTooltip.h"

namespace game::ui {

void TextTooltip::createChildren() {
    BaseTooltip::createChildren();
    _textField = content()->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER);
}

void TextTooltip::setData(const std::any& data) {
    if (const auto* text = std::any_cast<std::string>(&data))
        _textField->setText(*text);
    // Measured once the text is in: a width of 520 becomes 400, while 250 stays.
    if (_textField->width() > MAX_TEXT_WIDTH)
        _textField->setWidth(MAX_TEXT_WIDTH);
}

} // namespace game::ui
