#include "game/screens/settings/SettingsScreen.h"

#include "game/combat/model/Combat.h"
#include "game/screens/settings/MergeAccountsPage.h"
#include "game/screens/settings/SettingsChangeNickPage.h"
#include "game/screens/settings/SettingsMainPage.h"
#include "game/screens/settings/SettingsPromoPage.h"

namespace game::screens {

using ui::HeaderCounterTypes;

SettingsScreen::SettingsScreen() {
    setBackground("world.bg.blur");
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    header.titleKey = "screen.settings.title";
}

void SettingsScreen::initInstance() {
    ScreenWithTabs::initInstance();
    addTab(SettingsScreenTabs::MAIN, "settings.tab.main", platform::create<SettingsMainPage>);
    if (combat::Combat::hasCurrent()) // Nobody becomes somebody else in the middle of a duel.
        return;
    addTab(SettingsScreenTabs::CHANGE_NICK, "settings.tab.change_nick", platform::create<SettingsChangeNickPage>);
    addTab(SettingsScreenTabs::PROMO, "settings.tab.promo", platform::create<SettingsPromoPage>);
    addTab(SettingsScreenTabs::MERGE_ACCOUNTS, "settings.tab.merge_accounts", platform::create<MergeAccountsPage>);
}

} // namespace game::screens
