#include "game/ui/text/GameTextInput.h"

#include "corelib/StringUtil.h"
#include "game/fonts/BitmapFonts.h"
#include "game/ui/GameImage.h"

namespace game::ui {

using toolkit::ScaleImage;

namespace {

constexpr double HEIGHT = 80;

const display::VectorTextFormat TEXT_INPUT_NICKNAME{
    .font = fonts::BitmapFonts::FONT_NAME_GOTHAM_MEDIUM, .size = 40, .color = 0x7B6773, .align = "center"};

} // namespace

GameTextInput::GameTextInput() : SmartTextInput(TEXT_INPUT_NICKNAME) {}

void GameTextInput::createChildren() {
    SmartTextInput::createChildren();
    setOriginalHeight(HEIGHT);
    _inputBg = platform::create<ScaleImage>(textureOf("text_input.bg"));
    addChildAt(_inputBg, 0);
    _focusIndicator = add<ScaleImage>(textureOf("text_input.border.blue"));
    _focusIndicator->setVisible(false);
}

std::string GameTextInput::text() const {
    return std::string(corelib::StringUtil::trim(SmartTextInput::text()));
}

void GameTextInput::handleSizeUpdated() {
    SmartTextInput::handleSizeUpdated();
    const auto surround = [this](ScaleImage& image, double across, double down) {
        image.setPosition(-across, -down);
        image.setSize(std::trunc(width() / scaleX() + 2 * across), std::trunc(height() / scaleY() + 2 * down));
    };
    surround(*_inputBg, 8, 5);
    surround(*_focusIndicator, 7, 4);
}

void GameTextInput::handleFocusIn() {
    SmartTextInput::handleFocusIn();
    _focusIndicator->setVisible(isEditing());
}

void GameTextInput::handleFocusOut() {
    SmartTextInput::handleFocusOut();
    _focusIndicator->setVisible(isEditing());
}

} // namespace game::ui
