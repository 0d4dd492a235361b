#pragma once

#include "game/ui/buttons/BigGreenButton.h"
#include "game/ui/resources/ResourcesView.h"

namespace game::ui {

/// The big button for what may cost something: what it does, and below it the price, if one is to be seen.
class GreenPriceButton : public BigGreenButton {
public:
    void setTextKey(const std::string& key) { _textField->setTextKey(key); }
    /// Of nothing: it is free, and says so.
    void showResourcePrice(const core::ResourcesData& price);
    void hidePrice();

protected:
    GreenPriceButton() = default;
    void createChildren() override;

private:
    std::shared_ptr<GameTextField> _textField;
    std::shared_ptr<GameTextField> _priceTextField;
    std::shared_ptr<ResourcesView> _resourcesView;
};

} // namespace game::ui
