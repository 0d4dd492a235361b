#include "game/ui/buttons/SmallGreenButton.h"

namespace game::ui {

namespace {

constexpr double TEXT_WIDTH = 284;

} // namespace

void SmallGreenTextButton::createChildren() {
    SmallGreenButton::createChildren();
    _textField = platform::create<AutoFitTextField>(TEXT_WIDTH, BitmapTextFormats::MEDIUM_40_DARK_GREEN);
    addContentObject(_textField);
}

} // namespace game::ui
