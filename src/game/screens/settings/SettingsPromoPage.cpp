#include "game/screens/settings/SettingsPromoPage.h"

#include "display/FrameClock.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/screens/settings/PromoCodeRewardsScreen.h"
#include "proto/services.pb.h"

namespace game::screens {

using ui::BitmapTextFormats;
using ui::GameTextInput;
using ui::GreenPriceButton;

namespace {

constexpr int DEFAULT_INTERVAL = 1'000; // Milliseconds.

const char* describe(int errorCode) {
    using Errors = proto::services::activatePromoCode::Errors;
    switch (errorCode) {
    case Errors::DAILY_NUMBER_OF_ATTEMPTS_EXCEEDED:
        return "promocode.daily_attempts_exceeded";
    case Errors::ALREADY_ACTIVATED:
        return "promocode.already_activated";
    case Errors::ACTIVATIONS_NUM_EXCEEDED:
        return "promocode.activations_exceeded";
    case Errors::PROMO_CODE_EXPIRED:
        return "promocode.expired";
    default:
        return "promocode.invalid";
    }
}

} // namespace

void SettingsPromoPage::createChildren() {
    SettingsPage::createChildren();
    _statusField = column->add<ui::GameTextField>();
    _promoInput = column->add<GameTextInput>();
    _promoInput->setMaxChars(int(dic().enterNickMaxChars()));
    _promoInput->setRestrict(dic().enterNickRestrict());
    _promoInput->addEventListener(
        GameTextInput::CHANGE, {this, [this] { _applyButton->setEnabled(!_promoInput->text().empty()); }});
    _applyButton = column->add<GreenPriceButton>();
    _applyButton->setTextKey("promocode.button");
    _applyButton->addEventListener(GreenPriceButton::TRIGGERED, {this, &SettingsPromoPage::apply});
    begin();
}

void SettingsPromoPage::destroy() {
    _waiting.end();
    SettingsPage::destroy();
}

void SettingsPromoPage::begin() {
    _promoInput->setText("");
    _applyButton->setEnabled(false);
    _statusField->setTextFormat(BitmapTextFormats::MEDIUM_30_WHITE);
    _statusField->setTextKey("settings.enter_promocode");
}

/// The server wants some time between two codes.
void SettingsPromoPage::apply() {
    const double pause = dic().getParameterInt("services.promocode_check_interval", DEFAULT_INTERVAL) / 1'000.0;
    _waiting.begin({}, pause + core::Waiting::USUAL);
    display::FrameClock::game().delayCall({this, &SettingsPromoPage::send}, pause);
}

void SettingsPromoPage::send() {
    _gains = platform::create<ReceivedGains>();
    managers::BillingManager::getInstance().requestActivatePromoCode(
        _promoInput->text(), {this, &SettingsPromoPage::handleAccepted}, {this, &SettingsPromoPage::handleRefused});
}

void SettingsPromoPage::handleAccepted() {
    _waiting.end();
    if (!_gains)
        return; // Of two equal wishes both are answered.
    navigation::ScreenManager::getInstance().openScreenByName(
        ScreenNames::PROMO_CODE_REWARDS, std::make_shared<PromoCodeRewardsScreenParams>(std::move(_gains)));
    begin();
}

void SettingsPromoPage::handleRefused(int errorCode) {
    _waiting.end();
    _gains.reset();
    _statusField->setTextFormat(BitmapTextFormats::MEDIUM_30_ERROR);
    _statusField->setTextKey(describe(errorCode));
}

} // namespace game::screens
