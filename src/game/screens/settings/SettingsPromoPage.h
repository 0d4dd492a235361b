#pragma once

#include "game/core/Waiting.h"
#include "game/screens/settings/ReceivedGains.h"
#include "game/screens/settings/SettingsPage.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/text/GameTextInput.h"

namespace game::screens {

/// A code that brings a gift. What is wrong with one is said on the page itself.
class SettingsPromoPage : public SettingsPage {
protected:
    SettingsPromoPage() : SettingsPage("settings.promo.title", "settings.emblem.promo") {}
    void createChildren() override;
    void destroy() override;

private:
    void begin();
    void apply();
    void send();
    void handleAccepted();
    void handleRefused(int errorCode);

    std::shared_ptr<ui::GameTextField> _statusField;
    std::shared_ptr<ui::GameTextInput> _promoInput;
    std::shared_ptr<ui::GreenPriceButton> _applyButton;
    core::Waiting _waiting;
    std::shared_ptr<ReceivedGains> _gains; ///< Since the code was sent.
};

} // namespace game::screens
