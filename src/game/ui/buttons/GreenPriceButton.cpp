#include "game/ui/buttons/GreenPriceButton.h"

#include "toolkit/component/groups/VerticalGroup.h"
namespace game::ui {

void GreenPriceButton::createChildren() {
    BigGreenButton::createChildren();
    const auto column = contentGroup->add<toolkit::VerticalGroup>(-4, toolkit::HorizontalAlign::CENTER);
    _textField = column->add<GameTextField>(BitmapTextFormats::MEDIUM_60_DARK_GREEN);
    _priceTextField = column->add<GameTextField>(BitmapTextFormats::MEDIUM_38_DARK_GREEN, "price_button.free");
    _resourcesView = column->add<ResourcesView>(BitmapTextFormats::MEDIUM_38_DARK_GREEN);
    hidePrice();
}

void GreenPriceButton::showResourcePrice(const core::ResourcesData& price) {
    _priceTextField->setVisible(price.isZero());
    _resourcesView->setVisible(!price.isZero());
    _resourcesView->setResources(price);
}

void GreenPriceButton::hidePrice() {
    _priceTextField->setVisible(false);
    _resourcesView->setVisible(false);
}

} // namespace game::ui
