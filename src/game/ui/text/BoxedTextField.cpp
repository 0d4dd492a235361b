#include "game/ui/text/BoxedTextField.h"

namespace game::ui {

void BoxedTextField::initInstance() {
    GameTextField::initInstance();
    setWidth(_width);
}

void BoxedTextField::show(const std::string& text) {
    setScale(1);
    setTextFormat(_fullFormat);
    GameTextField::show(text);
    for (TextFormat smaller = _fullFormat; height() > _maxHeight; setTextFormat(smaller))
        if (--smaller.size < AutoFitTextField::MIN_FONT_SIZE) {
            setScale(_maxHeight / height());
            return;
        }
}

} // namespace game::ui
