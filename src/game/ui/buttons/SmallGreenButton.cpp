#include "game/ui/buttons/SmallGreenButton.h"

namespace game::ui {

void SmallGreenTextButton::createChildren() {
    SmallGreenButton::createChildren();
    _textField = platform::create<GameTextField>(BitmapTextFormats::MEDIUM_40_DARK_GREEN);
    addContentObject(_textField);
}

} // namespace game::ui
