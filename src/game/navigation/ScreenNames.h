#pragma once

namespace game::navigation {

/// By these names screens are opened, counted and locked; the server uses them too, in the spelling that it knows.
struct ScreenNames {
    static constexpr const char* DEV_ENTER = "devEnter";
    static constexpr const char* MAIN = "main";
    static constexpr const char* SHOP = "shop";
    static constexpr const char* TOURNAMENT = "tournament";
    static constexpr const char* USER = "user";
    static constexpr const char* MEDALS = "medals";
    static constexpr const char* COMBAT = "combat";
    static constexpr const char* UPGRADE_SPELL = "upgradeSpell";
    static constexpr const char* OPEN_CHEST = "openChest";
    static constexpr const char* CHEST_INFO = "chestInfo";
    static constexpr const char* BUY_ITEM = "buyItem";
    static constexpr const char* RUNES = "runes";
    static constexpr const char* PETS = "pets";
    static constexpr const char* RATING = "rating";
    static constexpr const char* PVP_MATCHER = "pvpMatcher";
    static constexpr const char* PAYMENT_OPTION_INFO = "paymentOptionInfo";
    static constexpr const char* INTERVAL_REWARD_OPTION_INFO = "intervalRewardOptionInfo";
    static constexpr const char* EVENT_PAYMENT_SUCCESS = "eventPaymentSuccess";
    static constexpr const char* EVENT_SUBSCRIPTION = "eventSubscription";
    static constexpr const char* EVENT_SUBSCRIPTION_REWARD = "eventSubscriptionReward";
    static constexpr const char* EVENT_TOURNAMENT_STARTED = "eventTournamentStarted";
    static constexpr const char* EVENT_WITH_REWARDS = "eventWithRewards";
    static constexpr const char* EVENT_TOURNAMENT_PARTICIPANCE = "eventTournamentParticipance";
    static constexpr const char* EVENT_TOURNAMENT_COMPLETITION = "eventTournamentCompletition";
    static constexpr const char* EVENT_REWARDED_VIDEO = "eventRewardedVideo";
    static constexpr const char* EVENT_REFUND_DISPUTE = "eventRefundDispute";
    static constexpr const char* EVENT_PAYMENT_COMPENSATION = "eventPaymentCompensation";
    static constexpr const char* EVENT_NEW_SKIN = "eventNewSkin";
    static constexpr const char* SETTINGS = "settings";
    static constexpr const char* PROMO_CODE_REWARDS = "promoCodeRewards";
    static constexpr const char* MINI_RATINGS = "miniRatings";
    static constexpr const char* MINI_RATINGS_REWARDS = "miniRatingsRewards";
    static constexpr const char* MINI_RATINGS_PROGRESS = "miniRatingsProgress";
    static constexpr const char* COMBAT_RESULTS = "combatResults";
    static constexpr const char* SKINS = "skins";
    static constexpr const char* STREAK_INFO = "streakInfo";
    static constexpr const char* AVATAR_INFO = "avatarInfo";
    static constexpr const char* NEWS = "news";
    static constexpr const char* PVE_MAP = "pveMap";
    static constexpr const char* PVE_RESULTS = "pveResults";
    static constexpr const char* PVE_DIALOGUE = "pveDialogue";
};

} // namespace game::navigation

namespace game {
using navigation::ScreenNames;
}
