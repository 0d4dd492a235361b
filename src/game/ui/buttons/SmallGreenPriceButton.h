#pragma once

#include "game/ui/buttons/SmallGreenButton.h"
#include "game/ui/resources/PriceView.h"

namespace game::ui {

/// A button that says nothing but the price.
class SmallGreenPriceButton : public SmallGreenButton {
public:
    void showPrice(const PriceData& price) { _priceView->setPrice(price); }

protected:
    SmallGreenPriceButton() = default;
    void createChildren() override;

private:
    std::shared_ptr<PriceView> _priceView;
};

} // namespace game::ui
