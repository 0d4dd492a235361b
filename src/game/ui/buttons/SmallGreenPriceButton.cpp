#include "game/ui/buttons/SmallGreenPriceButton.h"

namespace game::ui {

void SmallGreenPriceButton::createChildren() {
    SmallGreenButton::createChildren();
    _priceView = contentGroup->add<PriceView>(BitmapTextFormats::MEDIUM_40_DARK_GREEN);
    _priceView->center();
}

} // namespace game::ui
