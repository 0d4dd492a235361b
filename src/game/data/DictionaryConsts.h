#pragma once

#include <array>

namespace game::data {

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

} // namespace game::data
