#pragma once

#include <array>

namespace game::data {

/// Where offers stand: the `type_id` of a payment option.
struct PaymentOptionsConsts {
    static constexpr int TYPE_SHOP = 1;
    static constexpr int TYPE_BANK_RUBIES = 2;
    static constexpr int TYPE_PERSONAL = 3;
    static constexpr int TYPE_PERSONAL_PICTURE = 4;
    static constexpr int TYPE_MESSAGE = 5;
    static constexpr int TYPE_HEADER = 6;
    static constexpr int TYPE_BANK_CHESTS = 7;
    static constexpr int TYPE_BANK_MISC = 8;
};

/// Ids that the client knows by name.
struct DictionaryConsts {
    // What a service costs: `DictionariesManager::getServicePrice`.
    static constexpr int SERVICE_SLOT_MACHINE_USING = 1;
    static constexpr int SERVICE_CHANGE_NICK = 2;
    static constexpr int SERVICE_SHOP_REGEN = 3;
    static constexpr int SERVICE_MONSTERS_REGEN = 4;
    static constexpr int SERVICE_USERS_REGEN = 5;
    static constexpr int SERVICE_RESET_USER_COODOWN = 6;
    static constexpr int SERVICE_ATTACK_USER = 7;
    static constexpr int SERVICE_RESET_KNACKS = 8;
    static constexpr int SERVICE_CHANGE_CULT = 9;
    static constexpr int SERVICE_ATTACK_USER_VIA_BOOK = 10;
    static constexpr int SERVICE_QUESTS_REGEN = 11;
    static constexpr int SERVICE_EXTEND_BOOK = 12;
    static constexpr int SERVICE_UNLOCK_CAVE = 13;
    static constexpr int SERVICE_ACTIVATE_CAVE_ALTAR = 15;
    static constexpr int SERVICE_DISCARD_OPPONENT = 16;
    static constexpr int SERVICE_CHANGE_GENDER = 17;

    static constexpr int CULT_VALOR = 1;
    static constexpr int CULT_JOY = 2;
    static constexpr int CULT_LOVE = 3;
    static constexpr int CULT_HATE = 4;
    static constexpr int CULT_FEAR = 5;
    static constexpr int CULT_SUFFERING = 6;
    static constexpr int CULT_NOT_SELECTED = 7;
    static constexpr int CULT_MONSTER = 8;
    static constexpr int CULT_RIGHT_HAND = 9;
    static constexpr int CULT_LEFT_HAND = 10;
    static constexpr int CULT_ALL_CULTS = 11;
    static constexpr std::array CULTS_RIGHT_HAND_LIST{CULT_VALOR, CULT_JOY, CULT_LOVE};
    static constexpr std::array CULTS_LEFT_HAND_LIST{CULT_HATE, CULT_FEAR, CULT_SUFFERING};

    static constexpr int GENDER_NA = 0; ///< The usual avatar of a cult.
    static constexpr int GENDER_FEMALE = 1;
    static constexpr int GENDER_MALE = 2;

    static constexpr int RANK_ADEPT = 1;
    static constexpr int RANK_GENERAL = 2;
    static constexpr int RANK_DRAGON = 3;
};

/// Where the player can watch a video for a reward; the server and the store's counts know them by these names.
struct VideoAdPlaces {
    static constexpr const char* MAIN = "main";
    static constexpr const char* SLOTS = "slots";
    static constexpr const char* CHEST = "chest";
    static constexpr std::array PLACES_LIST{MAIN, SLOTS, CHEST};
};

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
