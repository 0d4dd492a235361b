#include "game/screens/ScreensFactory.h"

#include "game/navigation/ScreenNames.h"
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
    add<DevEnterScreen>(ScreenNames::DEV_ENTER);
    add<MainScreen>(ScreenNames::MAIN);
    add<UserScreen>(ScreenNames::USER);
    add<RunesScreen>(ScreenNames::RUNES);
    add<PetsScreen>(ScreenNames::PETS);
    add<SkinsScreen>(ScreenNames::SKINS);
    add<PvpMatcherScreen>(ScreenNames::PVP_MATCHER);
    add<CombatScreen>(ScreenNames::COMBAT);
    add<CombatResultsScreen>(ScreenNames::COMBAT_RESULTS);
    add<PveResultsScreen>(ScreenNames::PVE_RESULTS);
    add<PveMapScreen>(ScreenNames::PVE_MAP);
    add<PveDialogueScreen>(ScreenNames::PVE_DIALOGUE);
    addWithParams<UpgradeSpellScreen>(ScreenNames::UPGRADE_SPELL);
    _entries[ScreenNames::AVATAR_INFO] = {
        [] { return platform::create<AvatarInfoScreen>(); }, &AvatarInfoScreen::accepts};
    addWithParams<OpenChestScreen>(ScreenNames::OPEN_CHEST);
    addWithParams<ChestInfoScreen>(ScreenNames::CHEST_INFO);
    add<StreakInfoScreen>(ScreenNames::STREAK_INFO);
    add<NewsScreen>(ScreenNames::NEWS);
    addWithParams<EventWithRewardsScreen>(ScreenNames::EVENT_WITH_REWARDS);
    addWithParams<EventRewardedVideoScreen>(ScreenNames::EVENT_REWARDED_VIDEO);
    addWithParams<EventPaymentCompensationScreen>(ScreenNames::EVENT_PAYMENT_COMPENSATION);
    addWithParams<EventTournamentParticipanceScreen>(ScreenNames::EVENT_TOURNAMENT_PARTICIPANCE);
    addWithParams<EventTournamentCompletitionScreen>(ScreenNames::EVENT_TOURNAMENT_COMPLETITION);
    addWithParams<EventSubscriptionScreen>(ScreenNames::EVENT_SUBSCRIPTION);
    addWithParams<EventSubscriptionRewardScreen>(ScreenNames::EVENT_SUBSCRIPTION_REWARD);
    addWithParams<EventTournamentStartedScreen>(ScreenNames::EVENT_TOURNAMENT_STARTED);
    addWithParams<EventRefundDisputeScreen>(ScreenNames::EVENT_REFUND_DISPUTE);
    addWithParams<EventPaymentSuccessScreen>(ScreenNames::EVENT_PAYMENT_SUCCESS);
    addWithParams<EventNewSkinScreen>(ScreenNames::EVENT_NEW_SKIN);
    add<MedalsScreen>(ScreenNames::MEDALS);
    add<SettingsScreen>(ScreenNames::SETTINGS);
    addWithParams<PromoCodeRewardsScreen>(ScreenNames::PROMO_CODE_REWARDS);
    add<ShopScreen>(ScreenNames::SHOP);
    addWithParams<BuyItemScreen>(ScreenNames::BUY_ITEM);
    addWithParams<PaymentOptionInfoScreen>(ScreenNames::PAYMENT_OPTION_INFO);
    addWithParams<IntervalRewardOptionInfoScreen>(ScreenNames::INTERVAL_REWARD_OPTION_INFO);
    add<RatingScreen>(ScreenNames::RATING);
    add<MiniRatingsScreen>(ScreenNames::MINI_RATINGS);
    add<MiniRatingsProgressScreen>(ScreenNames::MINI_RATINGS_PROGRESS);
    add<MiniRatingsRewardsScreen>(ScreenNames::MINI_RATINGS_REWARDS);
    add<TournamentScreen>(ScreenNames::TOURNAMENT);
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
