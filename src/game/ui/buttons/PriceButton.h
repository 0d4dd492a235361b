#pragma once

#include "game/ui/buttons/GameButton.h"
#include "game/ui/resources/PriceView.h"

namespace game::ui {

/// The usual button for what may cost something: its label, and the price after it. It buys nothing by itself.
class PriceButton : public GameButton {
public:
    /// What is free says so only where no label tells what the button does.
    void setPrice(const PriceData& price);

protected:
    explicit PriceButton(std::string dicKey = {}, bool isBig = false);
    void createChildren() override;

private:
    bool _hasLabel;
    bool _isBig;
    std::shared_ptr<PriceView> _priceView;
};

} // namespace game::ui
