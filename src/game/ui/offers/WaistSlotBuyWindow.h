#pragma once

#include "game/core/ResourcesData.h"
#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::ui {

class PriceButton;

/// Opens the next place on the belt for a price, or shows the way to what it is paid with. A tap beside the button
/// closes the window.
class WaistSlotBuyWindow : public LayoutPopupContainer {
protected:
    WaistSlotBuyWindow();
    void createChildren() override;
    void updateContentRect() override;

private:
    void buy();

    core::ResourcesData _price;
    bool _canPay;
    std::shared_ptr<PriceButton> _buyButton;
};

} // namespace game::ui
