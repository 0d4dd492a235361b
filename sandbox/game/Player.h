#pragma once

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace sandbox::game {

/// Counters that the server keeps of each player, by their numbers in the dictionary.
struct Trigger {
    enum Id {
        DAYS = 6,
        DUELS = 7,
        WINS = 14,
        WINS_IN_ROW = 20,
        EXPERIENCE = 21,
        PREMIUM = 22, ///< Of the subscription.
        TRAINING_OPEN = 23,
        CHESTS_OPENED = 30,
        CARDS_UPGRADED = 31,
        SPELLS_CAST = 32,
        UNTRAINED = 40, ///< And the avatar's number: 1 until he has won on the map.
        LEVEL = 95,
        LONGEST_ROW = 178,
        MONEY_SPENT = 489, ///< Fifty to a dollar.
        TOURNAMENT_ATTEMPTS = 706,
        TEST_NUMBER = 1277,
        // The same since this morning, for the quests of the day.
        WINS_TODAY = 2014,
        CHESTS_OPENED_TODAY = 2030,
        CARDS_UPGRADED_TODAY = 2031,
        SPELLS_CAST_TODAY = 2032,
    };
    static constexpr int TODAY = 2000; ///< On top of the counter that never begins anew.
};

/// Something in a player's bag, or a stack of it.
struct Item {
    int id = 0; ///< No other item of the player has it.
    int artikulId = 0;
    int count = 1;
    int level = 1;
    int hunger = 0; ///< Of a pet: the satiety that it lacks.
};

/// A rune or a pet that an avatar wears.
struct WornItem {
    int cultId = 0;
    int slotId = 0;
    Item item{};
};

/// The looks of an avatar that the player has, by gender.
struct Wardrobe {
    std::vector<int> genders{0};
    int worn = 0;
};

/// A chest that opens with time.
struct TimerChest {
    int id = 0;
    int artikulId = 0;
    int64_t opensAt = 0; ///< Milliseconds since 1970; 0: its countdown has not been started.
};

/// How far a player has come with a medal.
struct MedalState {
    int rankId = 0;
    bool isRewardTaken = true; ///< Of this rank. The next one is reached only then.
};

/// What the shop has for one player only, and only once.
struct Shelf {
    std::vector<int> cards{}; ///< By their artikuls.
    int64_t renewsAt = 0;     ///< Milliseconds since 1970.
};

/// Something that is sold to one player only.
struct PersonalOffer {
    int optionId = 0;
    int64_t until = 0; ///< Milliseconds since 1970; 0: it stays.
};

/// Something that brings its reward again and again for a time.
struct Subscription {
    static constexpr int PREMIUM = 46;

    int64_t until = 0;      ///< Milliseconds since 1970.
    int64_t nextReward = 0; ///< The same.
    bool isEndTold = false;
    int64_t onTop = 0; ///< Milliseconds without a reward: who has just got seven days reads "7 days", not "6".

    int64_t end() const { return until + onTop; }
};

/// What comes with the days.
struct DailyGifts {
    int taken = 1;        ///< In this run of days. The first one everybody has brought along.
    int64_t nextGift = 0; ///< Milliseconds since 1970; 0: a day after the player came.
    int freeSpins = 3;
    int64_t nextFreeSpin = 0;
};

/// Something to do today.
struct Quest {
    int id = 0;
    bool isCompleted = false;
};

/// A reward as the protocol knows it.
struct Gift {
    int kind = 0;
    std::vector<int> params;
};

/// What a player is told of once. It is kept until he has read it.
struct Announcement {
    int number = 0; ///< No other announcement of the player has it.
    int typeId = 0;
    std::vector<int> numbers{}; ///< By the tags of its type.
    std::vector<std::string> words{};
    std::vector<Gift> gifts{};
    bool areGiftsTaken = false;
    int64_t happenedAt = 0; ///< Milliseconds since 1970.
};

/// A player in the race beside the leagues.
struct RaceState {
    bool isIn = false;
    int points = 0;
    int finishedPlace = 0; ///< Of the last one; 0: no reward waits.
    int finishedPoints = 0;
};

/// A player in the tournament.
struct TournamentState {
    bool isIn = false; ///< An attempt is under way.
    int series = 0;    ///< Wins in it.
    int tries = 0;     ///< Defeats that are left.
    int wins = 0;      ///< In all attempts.
};

/// All that the server remembers of a player. What the list in Player.cpp does not name is forgotten when it stops.
struct Player {
    int id = 0;
    int64_t cameAt = 0; ///< For the first time, in milliseconds since 1970. Older files don't tell it.
    std::string deviceKey;
    std::vector<std::string> otherDeviceKeys; ///< Of accounts that were merged into this one.
    std::string socialId;
    std::string nick;
    bool isNickChanged = false;
    int cultId = 1;
    int gender = 0;
    int avatarId = 1;
    int level = 1;
    int rating = 0;
    std::vector<int> balance; ///< Entry i is resource i + 1.
    std::vector<int> skills;  ///< Entry i is user skill i + 1.
    std::map<int, int> triggers;
    std::map<int, int> spells; ///< Spell id to level.
    std::vector<Item> items;   ///< In the bag.
    std::map<int, Item> belt;  ///< By slot.
    int lastOpenBeltSlot = 8;
    std::vector<WornItem> wornItems;
    std::map<int, Wardrobe> wardrobes; ///< By avatar; without one it has its usual look.
    std::vector<TimerChest> timerChests;
    std::map<int, MedalState> medals;
    std::vector<int> contentLock; ///< What is still closed.
    std::vector<int> wonCombats;  ///< Of the campaign.
    int bestRating = 0;
    std::vector<int> takenAchievements; ///< Of the rating.
    RaceState race;
    TournamentState tournament;
    Shelf shelf;
    std::vector<PersonalOffer> personalOffers;
    std::vector<std::string> promoCodes; ///< Those that were used.
    std::vector<std::string> paidOrders; ///< Of the store, by its numbers.
    std::map<int, Subscription> subscriptions;
    DailyGifts dailyGifts;
    std::vector<Quest> quests;
    int64_t questsUntil = 0; ///< Milliseconds since 1970.
    std::vector<Announcement> announcements;
    int lastAnnouncement = 0;
    std::map<int, int> newsFlags; ///< 1 read, 2 rewards taken.

    static Player newcomer(int id);
    /// Wherever it is; null when there is none.
    const Item* findItem(int artikulId) const;
    /// As somebody who has never seen the game.
    void beginTraining();
    static Player fromJson(const nlohmann::json& json);
    nlohmann::json toJson() const;
};

} // namespace sandbox::game
