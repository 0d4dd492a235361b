#pragma once

namespace game::data {

/// What happened to the player: the `event_id` of an event.
struct EventsConsts {
    static constexpr int ID_SYSTEM_EVENT = 5;
    static constexpr int ID_NEW_LEVEL = 7;
    static constexpr int ID_REFUND_DISPUTE = 44;
    static constexpr int ID_REFUND = 45;
    static constexpr int ID_NEW_MEDAL = 46;
    static constexpr int ID_PAYMENT_SUCCESS = 47;
    static constexpr int ID_PAYMENT_COMPENSATION = 48;
    static constexpr int ID_AVATAR_UNLOCKED = 49;
    static constexpr int ID_SUBSCRIPTION_EXPIRING = 50;
    static constexpr int ID_SUBSCRIPTION_EXPIRED = 51;
    static constexpr int ID_TOURNAMENT_STARTED = 52;
    static constexpr int ID_TOURNAMENT_COMPLETED = 53;
    static constexpr int ID_TOURNAMENT_PARTICIPANCE = 54;
    static constexpr int ID_SUBSCRIPTION_REWARD = 55;
    static constexpr int ID_SUBSCRIPTION_ACTIVATED = 56;
    static constexpr int ID_APP_UPDATE_REWARD = 58;
    static constexpr int ID_ACCOUNTS_MERGED = 59;
    static constexpr int ID_REWARDED_VIDEO = 60;
    static constexpr int ID_NEW_SKIN = 63;

    // What a button of an event leads to.
    static constexpr int ACTION_TROPHY = 1;
    static constexpr int ACTION_MEDALS = 2;
    static constexpr int ACTION_RATINGS = 4;
    static constexpr int ACTION_ARENA = 6;

    // What an event's numbers mean.
    static constexpr int META_INT = 1;
    static constexpr int META_TIMESTAMP = 2;
    static constexpr int META_SPELL = 4;
    static constexpr int META_RANK = 5;
    static constexpr int META_ARTIKUL = 7;
    static constexpr int META_MEDAL = 8;
    static constexpr int META_CULT = 10;
    static constexpr int META_INTERVAL = 12;
    static constexpr int META_QUEST = 14;
    static constexpr int META_MONSTER = 21;
    static constexpr int META_CHEST_COUNT = 24;
    static constexpr int META_RESOURCES = 25;
    static constexpr int META_BACKTIMER = 28;
    static constexpr int META_DATE = 34;
    static constexpr int META_PAYMENT_OPTION = 35;
    static constexpr int META_AVATAR = 36;
    static constexpr int META_TOURNAMENT = 37;
    static constexpr int META_TOURNAMENT_SCORE = 38;
    static constexpr int META_TOURNAMENT_PLACE = 39;
    static constexpr int META_TOURNAMENT_TIME_EXPIRED = 40;
    static constexpr int META_SUBSCRIPTION = 41;
    static constexpr int META_SUBSCRIPTION_REWARDS_COUNT = 42;
};

} // namespace game::data
