#include "game/screens/ScreensFactory.h"

#include "game/screens/chests/ChestInfoScreen.h"
#include "game/screens/chests/OpenChestScreen.h"
#include "game/screens/combat/CombatResultsScreen.h"
#include "game/screens/combat/CombatScreen.h"
#include "game/screens/combat/PveDialogueScreen.h"
#include "game/screens/combat/PveMapScreen.h"
#include "game/screens/combat/PveResultsScreen.h"
#include "game/screens/combat/PvpMatcherScreen.h"
#include "game/screens/events/EventNewSkinScreen.h"
#include "game/screens/events/EventPaymentCompensationScreen.h"
#include "game/screens/events/EventPaymentSuccessScreen.h"
#include "game/screens/events/EventRewardedVideoScreen.h"
#include "game/screens/events/EventSubscriptionRewardScreen.h"
#include "game/screens/events/EventSubscriptionScreen.h"
#include "game/screens/events/EventTournamentCompletitionScreen.h"
#include "game/screens/events/EventTournamentParticipanceScreen.h"
#include "game/screens/events/EventTournamentStartedScreen.h"
#include "game/screens/main/MainScreen.h"
#include "game/screens/main/StreakInfoScreen.h"
#include "game/screens/medals/MedalsScreen.h"
#include "game/screens/news/NewsScreen.h"
#include "game/screens/rating/MiniRatingsProgressScreen.h"
#include "game/screens/rating/MiniRatingsRewardsScreen.h"
#include "game/screens/rating/MiniRatingsScreen.h"
#include "game/screens/rating/RatingScreen.h"
#include "game/screens/settings/DevEnterScreen.h"
#include "game/screens/settings/PromoCodeRewardsScreen.h"
#include "game/screens/settings/SettingsScreen.h"
#include "game/screens/shop/BuyItemScreen.h"
#include "game/screens/shop/IntervalRewardOptionInfoScreen.h"
#include "game/screens/shop/PaymentOptionInfoScreen.h"
#include "game/screens/shop/ShopScreen.h"
#include "game/screens/tournament/TournamentScreen.h"
#include "game/screens/user/AvatarInfoScreen.h"
#include "game/screens/user/UpgradeSpellScreen.h"
#include "game/screens/user/UserScreen.h"
#include "game/screens/user/runes/PetsScreen.h"
#include "game/screens/user/runes/RunesScreen.h"
#include "game/screens/user/runes/SkinsScreen.h"

namespace game::screens {

ScreensFactory::ScreensFactory() {
    add<DevEnterScreen>();
    add<MainScreen>();
    add<UserScreen>();
    add<RunesScreen>();
    add<PetsScreen>();
    add<SkinsScreen>();
    add<PvpMatcherScreen>();
    add<CombatScreen>();
    add<CombatResultsScreen>();
    add<PveResultsScreen>();
    add<PveMapScreen>();
    add<PveDialogueScreen>();
    add<UpgradeSpellScreen>();
    add<AvatarInfoScreen>();
    add<OpenChestScreen>();
    add<ChestInfoScreen>();
    add<StreakInfoScreen>();
    add<NewsScreen>();
    add<EventWithRewardsScreen>();
    add<EventRewardedVideoScreen>();
    add<EventPaymentCompensationScreen>();
    add<EventTournamentParticipanceScreen>();
    add<EventTournamentCompletitionScreen>();
    add<EventSubscriptionScreen>();
    add<EventSubscriptionRewardScreen>();
    add<EventTournamentStartedScreen>();
    add<EventRefundDisputeScreen>();
    add<EventPaymentSuccessScreen>();
    add<EventNewSkinScreen>();
    add<MedalsScreen>();
    add<SettingsScreen>();
    add<PromoCodeRewardsScreen>();
    add<ShopScreen>();
    add<BuyItemScreen>();
    add<PaymentOptionInfoScreen>();
    add<IntervalRewardOptionInfoScreen>();
    add<RatingScreen>();
    add<MiniRatingsScreen>();
    add<MiniRatingsProgressScreen>();
    add<MiniRatingsRewardsScreen>();
    add<TournamentScreen>();
}

bool ScreensFactory::canCreate(const std::string& name, const navigation::BaseScreenParams* params) const {
    const auto entry = _entries.find(name);
    return entry != _entries.end() && entry->second.accepts(params);
}

std::shared_ptr<navigation::IScreen> ScreensFactory::create(const std::string& name) {
    const auto screen = _entries.at(name).make();
    screen->setScreenName(name);
    return screen;
}

} // namespace game::screens
