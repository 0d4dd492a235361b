#include "game/ui/buttons/PriceButton.h"

namespace game::ui {

PriceButton::PriceButton(std::string dicKey, bool isBig)
    : GameButton(dicKey, isBig), _hasLabel(!dicKey.empty()), _isBig(isBig) {}

void PriceButton::createChildren() {
    GameButton::createChildren();
    _priceView = platform::create<PriceView>(labelFormat(), _isBig ? PriceView::Icon::MEDIUM : PriceView::Icon::SMALL);
    addContentObject(_priceView);
    setPrice({});
}

void PriceButton::setPrice(const PriceData& price) {
    _priceView->setPrice(price);
    _priceView->setVisible(!price.isFree() || !_hasLabel);
}

} // namespace game::ui
