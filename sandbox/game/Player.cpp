#include "sandbox/game/Player.h"

#include <nlohmann/json.hpp>

namespace sandbox::game {

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Item, id, artikulId, count, level, hunger)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(WornItem, cultId, slotId, item)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Wardrobe, genders, worn)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(TimerChest, id, artikulId, opensAt)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(MedalState, rankId, isRewardTaken)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Shelf, cards, renewsAt)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PersonalOffer, optionId, until)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Subscription, until, nextReward, isEndTold, onTop)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(DailyGifts, taken, nextGift, freeSpins, nextFreeSpin)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Quest, id, isCompleted)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Gift, kind, params)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(
    Announcement, number, typeId, numbers, words, gifts, areGiftsTaken, happenedAt)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(RaceState, isIn, points, finishedPlace, finishedPoints)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(TournamentState, isIn, series, tries, wins)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Player, id, cameAt, deviceKey, otherDeviceKeys, socialId, nick,
    isNickChanged, cultId, gender, avatarId, level, rating, balance, skills, triggers, spells, items, belt,
    lastOpenBeltSlot, wornItems, wardrobes, timerChests, medals, contentLock, wonCombats, bestRating, takenAchievements,
    race, tournament, shelf, personalOffers, promoCodes, paidOrders, subscriptions, dailyGifts, quests, questsUntil,
    announcements, lastAnnouncement, newsFlags)

Player Player::newcomer(int id) {
    Player player;
    player.id = id;
    player.balance = {1500, 120, 40, 25, 5, 3, 250, 10, 4, 30, 0};
    player.skills.assign(51, 0);
    player.skills[0] = player.level;                                   // Strength
    player.skills[3] = player.skills[4] = player.skills[7] = 10;       // Will, attack, healing
    player.skills[6] = 100;                                            // Most health
    player.skills[13] = 100;                                           // Most mana
    player.spells = {{11, 1}, {12, 1}, {13, 1}, {14, 1}, {15, 1}};     // Of the first avatar.
    player.items = {{1, 111}, {2, 112}, {3, 113}, {4, 114}, {5, 115}}; // The cards of these spells.
    player.belt = {{7, {6, 201, 3}}, {8, {7, 202, 2}}};
    player.wornItems = {{1, 1, {8, 301}}, {1, 23, {9, 401, 10, 2}}};
    player.triggers = {{Trigger::DAYS, 1}, {Trigger::EXPERIENCE, 25}, {Trigger::LEVEL, player.level},
        {Trigger::TEST_NUMBER, id % 100 + 1}};
    player.contentLock = {25, 35}; // Tournaments and races come later.
    player.wonCombats = {1};       // The introduction is behind them.
    return player;
}

void Player::beginTraining() {
    wonCombats.clear();
    triggers[Trigger::TRAINING_OPEN] = 1;
}

const Item* Player::findItem(int artikulId) const {
    const auto isIt = [artikulId](const Item& item) { return item.artikulId == artikulId; };
    for (const auto& item : items)
        if (isIt(item))
            return &item;
    for (const auto& [slotId, item] : belt)
        if (isIt(item))
            return &item;
    for (const auto& worn : wornItems)
        if (isIt(worn.item))
            return &worn.item;
    return nullptr;
}

Player Player::fromJson(const nlohmann::json& json) {
    return json.get<Player>();
}

nlohmann::json Player::toJson() const {
    return *this;
}

} // namespace sandbox::game
