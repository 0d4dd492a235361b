#include "game/ui/buttons/GameButton.h"

namespace game::ui {

namespace {

constexpr double MIDDLE = 4; // Of the background, which is stretched.

const TextFormat TEXT_FORMAT = BitmapTextFormats::MEDIUM_16_WHITE_LEFT;
const TextFormat TEXT_FORMAT_BIG = BitmapTextFormats::MEDIUM_30_WHITE_LEFT;

} // namespace

GameButton::GameButton(std::string dicKey, bool isBig)
    : StateButton(isBig ? Keys{"chest_open.button.up", "chest_open.button.over", "chest_open.button.down",
                              "chest_open.button.disabled"}
                        : Keys{"button_solid.button.turquoise.upstate", "button_solid.button.turquoise.mouseover",
                              "button_solid.button.turquoise.pressed", "button_solid.button.na"}),
      _dicKey(std::move(dicKey)), _isBig(isBig) {}

const TextFormat& GameButton::labelFormat() const {
    return _isBig ? TEXT_FORMAT_BIG : TEXT_FORMAT;
}

void GameButton::createChildren() {
    StateButton::createChildren();
    const auto& picture = stateTexture();
    _bg = add<toolkit::HScale3Bar>(picture, std::trunc(picture->width() / 2) - MIDDLE / 2, MIDDLE);
    _bg->setWidthType(toolkit::SizeType::FILL);
    _content = add<toolkit::HorizontalGroup>(_isBig ? 20 : 6, toolkit::VerticalAlign::CENTER);
    _content->setHeight(picture->height());
    _content->padding().setLeft(_isBig ? 40 : 20);
    _content->padding().setRight(_isBig ? 40 : 20);
    _content->setHorizontalGravity(toolkit::HorizontalAlign::CENTER);
    if (!_dicKey.empty())
        setDicKey(_dicKey);
}

void GameButton::updateWrapSize() {
    StateButton::updateWrapSize();
    if (widthType() != toolkit::SizeType::WRAP || originalWidth() >= _minWidth)
        return;
    setOriginalWidth(_minWidth);
    setFinalWidth(_minWidth);
}

void GameButton::handleStateChanged() {
    if (!_bg)
        return;
    _bg->setTexture(stateTexture());
    _content->setY(isPressed() ? 1 : 0);
}

GameTextField& GameButton::label() {
    if (!_textField) {
        _textField = platform::create<GameTextField>(labelFormat());
        _content->addChild(_textField);
    }
    return *_textField;
}

void GameButton::setText(const std::string& text) {
    label().setText(text);
    label().setVisible(!text.empty());
}

void GameButton::setDicKey(const std::string& key) {
    label().setTextKey(key);
    label().setVisible(!key.empty());
}

} // namespace game::ui
