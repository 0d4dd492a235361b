#include "game/screens/shop/ShopScreen.h"

#include "game/audio/SoundsManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/SlotsManager.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/shop/ShopBankView.h"
#include "game/screens/shop/ShopDailyRewardsView.h"
#include "game/screens/shop/ShopItemsView.h"
#include "game/screens/shop/ShopSlotsView.h"
#include "game/screens/shop/ShopSubscriptionsView.h"

namespace game::screens {

using managers::BillingManager;
using managers::ContentLockConsts;
using managers::SlotsManager;
using navigation::ShopScreenTabs;
using platform::create;
using ui::HeaderCounterTypes;

ShopScreen::ShopScreen() {
    setBackground("screen.shop.bg");
    header.counterTypes = {HeaderCounterTypes::PET_FOOD, HeaderCounterTypes::ONYXES, HeaderCounterTypes::COINS,
        HeaderCounterTypes::DIAMONDS};
    header.titleKey = "module.shop.title";
    setPlaylist("bank");
    audio::SoundsManager::getInstance().preloadSoundEffects({"turn_drum", "turn_drum_jackpot", "loto"});
}

void ShopScreen::initInstance() {
    ScreenWithTabs::initInstance();
    auto& billing = BillingManager::getInstance();
    auto& slots = SlotsManager::getInstance();
    auto& bank = addTab(ShopScreenTabs::BANK, "shop.buttons.rubies", create<ShopBankView>)->marks();
    bank.addChangesIndicator(billing.newBankRubiesOptionIndicator());
    bank.addChangesIndicator(billing.newBankChestsOptionIndicator());
    bank.addChangesIndicator(billing.newBankMiscOptionIndicator());

    addTab(ShopScreenTabs::SUBSCRIPTIONS, "shop.buttons.subscriptions", create<ShopSubscriptionsView>)
        ->marks()
        .setContentLockId(ContentLockConsts::SUBSCRIPTIONS);
    addTab(ShopScreenTabs::CHESTS, "shop.buttons.chests", create<ShopChestsView>);
    addTab(ShopScreenTabs::CONSUMABLES, "shop.buttons.items", create<ShopConsumablesView>);

    auto& gifts =
        addTab(ShopScreenTabs::LOGIN_REWARDS, "shop.buttons.daily_rewards", create<ShopDailyRewardsView>)->marks();
    gifts.setContentLockId(ContentLockConsts::DAILY_REWARDS);
    gifts.addChangesIndicator(slots.gotDailyRewardIndicator());

    auto& wheels = addTab(ShopScreenTabs::SLOTS, "shop.buttons.slots", create<ShopSlotsView>)->marks();
    wheels.setContentLockId(ContentLockConsts::SLOTS);
    wheels.addChangesIndicator(slots.freeAttemptsIndicator());
}

void ShopScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    const auto* ofShop = dynamic_cast<const navigation::ShopScreenParams*>(params.get());
    _bankTabName = ofShop ? ofShop->bankTabName : ""; // Read while the first tab opens.
    _wantedResourceId = ofShop ? ofShop->wantedResourceId : 0;
    ScreenWithTabs::applyParams(std::move(params));
}

void ShopScreen::showStartingTab(const std::string& tabName) {
    ScreenWithTabs::showStartingTab(tabName);
    if (const auto bank = std::dynamic_pointer_cast<ShopBankView>(tabContentView()))
        bank->setTabByName(_bankTabName, _wantedResourceId);
}

/// The bank may have changed while another screen lay over it.
void ShopScreen::prepareForShow() {
    ScreenWithTabs::prepareForShow();
    if (currentTabName() == ShopScreenTabs::BANK)
        showStartingTab(ShopScreenTabs::BANK);
}

/// A chest that was bought is opened here and now.
bool ShopScreen::admits(navigation::PopupWindowTypes type) const {
    static const std::set<std::string> TABS{
        ShopScreenTabs::CHESTS, ShopScreenTabs::CONSUMABLES, ShopScreenTabs::LOGIN_REWARDS};
    return type == navigation::PopupWindowTypes::TYPE_OPEN_CHEST && TABS.contains(currentTabName());
}

void ShopScreen::hide(platform::Callback<void()> callback) {
    ScreenWithTabs::hide(std::move(callback));
    BillingManager::getInstance().saveSeenOptions();
}

} // namespace game::screens
