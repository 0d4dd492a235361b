#pragma once

#include "game/navigation/ScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/buttons/GreenPriceButton.h"

namespace game::screens {

/// One item of a shop: what it is, what it costs, and the button that buys it.
class BuyItemScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::BUY_ITEM;
    using Params = navigation::BuyItemScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    BuyItemScreen();

private:
    void addThing(toolkit::Group& place);
    void buy();

    std::shared_ptr<const Params> _params;
    std::shared_ptr<ui::GreenPriceButton> _buyButton;
};

} // namespace game::screens
