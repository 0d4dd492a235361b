#include "game/screens/tournament/TournamentScreen.h"

#include "game/managers/TournamentManager.h"
#include "game/screens/tournament/TournamentRewardsPage.h"
#include "game/screens/tournament/TournamentRulesPage.h"
#include "game/screens/tournament/TournamentShopPage.h"
#include "game/screens/tournament/TournamentTopPage.h"

namespace game::screens {

using managers::TournamentManager;
using ui::HeaderCounterTypes;

TournamentScreen::TournamentScreen() {
    setBackground("world.bg.blur");
    setShaded();
    header.titleKey = "index.tournament.label";
    header.counterTypes = {HeaderCounterTypes::SHATTERS, HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    setPlaylist("tournament");
}

void TournamentScreen::createChildren() {
    ScreenWithTabs::createChildren();
}

void TournamentScreen::initInstance() {
    ScreenWithTabs::initInstance();
    using Tabs = TournamentScreenTabs;
    addTab(Tabs::TOP, "tournament.buttons.top", platform::create<TournamentTopPage>);
    addTab(Tabs::REWARDS, "tournament.buttons.rewards", platform::create<TournamentRewardsPage>);
    addTab(Tabs::RULES, "tournament.buttons.rules", platform::create<TournamentRulesPage>);
    addTab(Tabs::SHOP, "tournament.buttons.shop", platform::create<TournamentShopPage>);
}

void TournamentScreen::prepareForShow() {
    ScreenWithTabs::prepareForShow();
    setContentReady(false);
    auto& tournament = TournamentManager::getInstance();
    // The last of the answers: it tells whether the next combat costs something.
    tournament.addEventListener(TournamentManager::USER_INFO_CHANGED, {this, &TournamentScreen::handleInfo});
    tournament.updateInfoFull();
}

/// A chest that was bought is opened here and now.
bool TournamentScreen::admits(navigation::PopupWindowTypes type) const {
    return type == navigation::PopupWindowTypes::TYPE_OPEN_CHEST && currentTabName() == TournamentScreenTabs::SHOP;
}

void TournamentScreen::handleInfo() {
    TournamentManager::getInstance().removeEventListener(
        TournamentManager::USER_INFO_CHANGED, {this, &TournamentScreen::handleInfo});
    setContentReady(true);
}

} // namespace game::screens
