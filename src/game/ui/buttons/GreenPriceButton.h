#pragma once

#include "game/ui/buttons/BigGreenButton.h"
#include "game/ui/resources/PriceView.h"

#include <optional>

namespace game::ui {

/// The big button for what may cost something: what it does, and below it the price, if one is to be seen.
class GreenPriceButton : public BigGreenButton {
public:
    void setText(const std::string& text) { _textField->setText(text); }
    void setTextProvider(GameTextField::TextProvider provider) { _textField->setTextProvider(std::move(provider)); }
    void setTextKey(const std::string& key) { _textField->setTextKey(key); }

    void showPrice(const PriceData& price);
    void showResourcePrice(const core::ResourcesData& price) { showPrice({.resources = price}); }
    /// What the player can't pay is converted into what he can, if the server knows a way; again whenever he has
    /// something else. Until it has answered, the button is not ready to be shown, and takes no taps.
    void showPriceWithConversion(const core::ResourcesData& price);
    void hidePrice();
    /// What is to be paid, after any conversion; nothing for a price of the store.
    const core::ResourcesData& resourcePrice() const { return _resourcePrice; }

    /// It says something new where the player was just tapping: so long taps count for nothing, since nobody has read
    /// it.
    void rest(double seconds);

protected:
    GreenPriceButton() = default;
    void createChildren() override;
    void handleDown(display::Point onStage) override;
    void dispatchRequiredEvent() override;

private:
    void setPrice(const PriceData& price);
    void convertPrice();

    std::shared_ptr<GameTextField> _textField;
    std::shared_ptr<PriceView> _priceView;
    std::optional<core::ResourcesData> _convertiblePrice;
    core::ResourcesData _resourcePrice;
    core::ResourcesData _priceUnderFinger; ///< As it was when that came down.
    int _priceNumber = 0;                  ///< An answer about an earlier price comes too late.
    bool _isPriceAwaited = false;
    double _restsUntil = 0;
};

} // namespace game::ui
