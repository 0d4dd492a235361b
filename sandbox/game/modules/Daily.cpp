#include "platform/Random.h"
#include "proto/Dictionary.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace sandbox::game {

namespace {

namespace daily = proto::daily;
using Kind = proto::common::reward::Id;
using platform::Random;

constexpr int64_t DAY = 86'400'000;
constexpr int SUBSCRIPTION_BEGUN = 56, GIFT_OF_THE_DAY = 69; ///< Types of announcements.

// --- A gift for each day ---

/// Who lets a day pass begins anew, and so does who has had them all.
void goOn(GameServer& server, DailyGifts& gifts) {
    const int64_t now = server.wallMilliseconds();
    if (gifts.nextGift == 0)
        gifts.nextGift = now + DAY;
    const int all = int(server.dictionary()->continuousRewards.all().size());
    if (now >= gifts.nextGift && (now >= gifts.nextGift + DAY || gifts.taken >= all))
        gifts.taken = 0;
}

/// Looks and pets can be had only once.
bool isKnown(const Player& player, const proto::common::Reward& gift) {
    if (gift.reward_id() == Kind::GIVE_AVATAR_SKIN) {
        const auto wardrobe = player.wardrobes.find(gift.params(0));
        return wardrobe != player.wardrobes.end() && std::ranges::count(wardrobe->second.genders, gift.params(1)) > 0;
    }
    const Item* pet = gift.reward_id() == Kind::GIVE_ARTIKUL_UNBOUNDED ? player.findItem(gift.params(0)) : nullptr;
    return pet && pet->level > 1;
}

/// Who has had them all begins anew, and finds a chest in the place of what he knows.
Ledger::Rewards giftFor(const Player& player, Ledger::Rewards gifts) {
    constexpr int GOLDEN_CHEST = 503;
    for (auto& gift : gifts)
        if (isKnown(player, gift)) {
            gift.set_reward_id(Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED);
            gift.clear_params();
            for (const int param : {GOLDEN_CHEST, 1})
                gift.add_params(param);
        }
    return gifts;
}

void giveDailyReward(Call& call, const NoRequest&, daily::giveDailyReward::Response& answer) {
    DailyGifts& gifts = call.player.dailyGifts;
    goOn(call.server, gifts);
    const auto& rewards = call.server.dictionary()->continuousRewards.all();
    const int64_t now = call.server.wallMilliseconds();
    if (now >= gifts.nextGift && gifts.taken < int(rewards.size())) {
        const auto gift = giftFor(call.player, rewards[size_t(gifts.taken)]->rewards());
        ++gifts.taken;
        // What lasts for a time is thanked for by its name.
        announce(call.server, call.player,
            gift[0].reward_id() == Kind::INTERVAL_REWARD
                ? Announcement{.typeId = SUBSCRIPTION_BEGUN, .numbers = {gift[0].params(0)}}
                : Announcement{.typeId = GIFT_OF_THE_DAY, .numbers = {gifts.taken}},
            gift);
        gifts.nextGift = now + DAY;
    }
    answer.set_continuous_times(gifts.taken);
    answer.set_daily_reward_backtimer(call.server.secondsUntil(gifts.nextGift));
}

// --- The slot machine ---

constexpr int SERVICE = 1;
constexpr int CLOVER = 5; ///< Three of them win the jackpot.
constexpr int MOST_FREE_SPINS = 3;
constexpr int64_t FREE_SPIN_AFTER = 4 * 3'600'000;
constexpr int JACKPOT_IN = 2'000, COMBINATION_IN = 4; ///< So many spins win it once.
constexpr double FIRST_DIAMONDS = 500;
constexpr double DIAMONDS_A_SECOND = 0.002; ///< Others play too.
constexpr int64_t OTHERS_WIN_AFTER = 3 * DAY;

void checkTime(Call& call, const NoRequest&, daily::checkTime::Response& answer) {
    call.isAsking = true;
    using Flags = daily::checkTime::response::EventFlags;
    DailyGifts& gifts = call.player.dailyGifts;
    goOn(call.server, gifts);
    const int64_t now = call.server.wallMilliseconds();
    if (gifts.nextFreeSpin <= now) {
        const int64_t earned = gifts.nextFreeSpin == 0 ? 0 : 1 + (now - gifts.nextFreeSpin) / FREE_SPIN_AFTER;
        if (gifts.freeSpins < MOST_FREE_SPINS)
            gifts.freeSpins = int(std::min(gifts.freeSpins + earned, int64_t(MOST_FREE_SPINS)));
        gifts.nextFreeSpin = now + FREE_SPIN_AFTER;
    }
    answer.set_continuous_times(gifts.taken);
    answer.set_next_backtimer(call.server.secondsUntil(gifts.nextFreeSpin));
    answer.set_daily_reward_backtimer(call.server.secondsUntil(gifts.nextGift));
    answer.set_slot_machine_ticket_count(gifts.freeSpins);
    answer.set_fired_event_flags((gifts.freeSpins > 0 ? Flags::FLAG_SLOT_MACHINE_FREE_TICKET : 0) |
                                 (now >= gifts.nextGift ? Flags::FLAG_DAILY_REWARD : 0));
}

/// One for all players.
struct Jackpot {
    explicit Jackpot(GameServer& owner) : server(owner) {
        since = wonAt = server.wallMilliseconds();
        server.keep(
            "jackpot",
            [this] {
                return nlohmann::json{since, winnerId, winnerNick, wonDiamonds, wonAt};
            },
            [this](const nlohmann::json& state) {
                state.at(0).get_to(since);
                state.at(1).get_to(winnerId);
                state.at(2).get_to(winnerNick);
                state.at(3).get_to(wonDiamonds);
                state.at(4).get_to(wonAt);
            });
    }

    double diamonds(int64_t moment) const {
        return FIRST_DIAMONDS + double(moment - since) / 1'000 * DIAMONDS_A_SECOND;
    }
    /// Then somebody else wins it, after three to six days: nobody can wait until it is worth any number of spins.
    int64_t end() const { return since + OTHERS_WIN_AFTER + since % OTHERS_WIN_AFTER; }
    void goOn() {
        if (end() > server.wallMilliseconds())
            return;
        const auto& others = server.world().rivals.all();
        while (end() <= server.wallMilliseconds()) {
            const auto& winner = others[size_t(Random::below(int(others.size())))];
            pass(winner.id, winner.nick, end());
        }
        tellWinner();
    }
    /// Answers how much it was.
    int take(int playerId, const std::string& nick) {
        pass(playerId, nick, server.wallMilliseconds());
        tellWinner();
        return wonDiamonds;
    }
    void pass(int playerId, const std::string& nick, int64_t moment) {
        wonDiamonds = int(diamonds(moment));
        winnerId = playerId;
        winnerNick = nick;
        since = wonAt = moment;
    }
    void tellWinner() const {
        daily::NewJackpotEvent event;
        event.set_user_id(winnerId);
        event.set_jackpot(wonDiamonds);
        server.tellAll(event);
    }
    void tell(daily::getSlotMachineInfo::Response& info) const {
        auto& winner = *info.mutable_last_jackpot_user();
        winner = userInfoOf(Player::newcomer(winnerId));
        winner.set_nick(winnerNick);
        for (const int amount : {0, wonDiamonds})
            info.add_last_jackpot_value(amount);
        info.set_last_jackpot_ts(int(wonAt / 1'000));
        fill(*info.mutable_curr_jackpot_value());
    }
    void fill(google::protobuf::RepeatedField<float>& values) const {
        values.Add(0);
        values.Add(float(diamonds(server.wallMilliseconds())));
    }

    GameServer& server;
    int64_t since;
    int winnerId = 1;
    std::string winnerNick = "Ember";
    int wonDiamonds = 640;
    int64_t wonAt;
    bool isNext = false; ///< The next spin wins it.
};

void useSlotMachine(Call& call, Jackpot& jackpot, daily::useSlotMachine::Response& answer) {
    const auto dictionary = call.server.dictionary();
    Player& player = call.player;
    Ledger ledger(call.server, player);
    answer.set_slot_reward_type_id(0);
    answer.set_error(0);
    if (player.dailyGifts.freeSpins > 0)
        --player.dailyGifts.freeSpins;
    else if (const auto service = dictionary->services.find(SERVICE))
        answer.set_error(ledger.charge(service->price()));
    if (answer.error() != 0)
        return;

    const auto stop = [&answer](std::initializer_list<int> items) {
        for (const int item : items)
            answer.add_combination_items(item);
    };
    const auto& combinations = dictionary->slotMachineCombinationsHint.all();
    if (std::exchange(jackpot.isNext, false) || Random::below(JACKPOT_IN) == 0) {
        stop({CLOVER, CLOVER, CLOVER});
        const int diamonds = jackpot.take(player.id, player.nick);
        ledger.give({Kind::RESOURCES, {0, diamonds}});
        auto& reward = *answer.add_rewards();
        reward.set_reward_id(Kind::JACKPOT);
        reward.add_params(0);
        reward.add_params(diamonds);
    } else if (Random::below(COMBINATION_IN) == 0 && !combinations.empty()) {
        const auto& won = combinations[size_t(Random::below(int(combinations.size())))];
        stop({won->slot1_item_id(), won->slot2_item_id(), won->slot3_item_id()});
        *answer.mutable_rewards() = won->rewards();
        ledger.give(won->rewards());
    } else {
        std::vector<int> items;
        for (const auto& item : dictionary->slotMachineItems.all())
            items.push_back(item->item_id());
        Random::shuffle(items);
        if (items.size() >= 3)
            stop({items[0], items[1], Random::below(2) == 0 ? items[0] : items[2]});
    }
}

// --- What lasts for a time ---

constexpr int64_t LAST_HOURS = 43'200'000;
constexpr int SUBSCRIPTION_EXPIRING = 50, SUBSCRIPTION_EXPIRED = 51,
              SUBSCRIPTION_REWARD = 55; ///< Types of announcements.

/// Gives what is due, and ends what is over. Answers the moment of the next such thing; 0 when there will be none.
int64_t checkSubscriptions(GameServer& server, Player& player) {
    const int64_t now = server.wallMilliseconds();
    int64_t next = 0;
    for (auto each = player.subscriptions.begin(); each != player.subscriptions.end();) {
        auto& [itemId, subscription] = *each;
        const auto record = server.dictionary()->intervalRewards.find(itemId);
        if (record && subscription.nextReward <= now && subscription.nextReward < subscription.until) {
            // What days brought on which nobody looked is one gift: all of it resources.
            const int64_t interval = std::max(1, record->refresh_interval()) * int64_t(1'000);
            int count = 0;
            for (; subscription.nextReward <= now && subscription.nextReward < subscription.until; ++count)
                subscription.nextReward += interval;
            Ledger::Rewards rewards = record->rewards();
            for (auto& reward : rewards)
                for (int& amount : *reward.mutable_params())
                    amount *= count;
            announce(server, player, {.typeId = SUBSCRIPTION_REWARD, .numbers = {itemId, count}}, rewards);
        }
        const int64_t left = subscription.end() - now;
        if (left > 0 && left <= LAST_HOURS && !std::exchange(subscription.isEndTold, true))
            announce(server, player, {.typeId = SUBSCRIPTION_EXPIRING, .numbers = {itemId, int(left / 1'000)}});
        if (left <= 0) {
            announce(server, player, {.typeId = SUBSCRIPTION_EXPIRED, .numbers = {itemId}});
            if (itemId == Subscription::PREMIUM)
                Ledger(server, player).setTrigger(Trigger::PREMIUM, 0);
            each = player.subscriptions.erase(each);
            continue;
        }
        const int64_t due = subscription.nextReward < subscription.until ? subscription.nextReward : subscription.end();
        next = next == 0 ? due : std::min(next, due);
        ++each;
    }
    return next;
}

void registerSubscriptions(GameServer& server) {
    server.on<daily::checkIntervalRewards>([](Call& call, const auto&, auto& answer) {
        const int64_t next = checkSubscriptions(call.server, call.player);
        answer.set_check_backtimer(next == 0 ? 0 : call.server.secondsUntil(next));
    });
    server.on<daily::getActiveIntervalRewards>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        for (const auto& [itemId, subscription] : call.player.subscriptions) {
            auto& active = *answer.add_active_interval_rewards();
            active.set_item_id(itemId);
            active.set_backtimer(call.server.secondsUntil(subscription.end()));
        }
    });
    server.on<daily::getAvailableIntervalRewardOptions>([](Call& call, const auto&, auto& answer) {
        for (const auto& option : call.server.dictionary()->intervalRewardOptions.all())
            if (option->billing_option().is_active())
                answer.add_option_ids(option->billing_option().option_id());
    });
}

} // namespace

void registerDaily(GameServer& server) {
    server.on<daily::checkTime>(checkTime);
    server.on<daily::giveDailyReward>(giveDailyReward);
    server.on<daily::getContinuousRewards>([](Call& call, const auto&, auto& answer) {
        for (const auto& reward : call.server.dictionary()->continuousRewards.all()) {
            auto& told = *answer.add_continuous_rewards() = *reward;
            if (answer.continuous_rewards_size() > call.player.dailyGifts.taken)
                *told.mutable_rewards() = giftFor(call.player, reward->rewards());
        }
    });
    server.onOrder("gift", "now: today's gift waits for all who play; they hear of it at their next start",
        [&server](const auto&) {
            for (auto& [id, player] : server.players())
                player.dailyGifts.nextGift = server.wallMilliseconds();
        });

    const auto jackpot = std::make_shared<Jackpot>(server);
    server.on<daily::useSlotMachine>([jackpot](Call& call, const auto&, auto& answer) {
        jackpot->goOn();
        useSlotMachine(call, *jackpot, answer);
    });
    server.on<daily::getSlotMachineInfo>([jackpot](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        jackpot->goOn();
        jackpot->tell(answer);
    });
    server.on<daily::getJackpotValue>([jackpot](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        jackpot->goOn();
        jackpot->fill(*answer.mutable_jackpot_value());
    });
    server.onLastingOrder(
        "jackpot", "next: the next spin wins it; taken: somebody else has won it", [jackpot](const auto& wish) {
            jackpot->isNext = wish == "next";
            if (wish == "taken")
                jackpot->take(1, "Ember");
        });
    server.onOrder("spins", "NUMBER: so many free ones more, for all who play", [&server](const auto& count) {
        for (auto& [id, player] : server.players())
            Ledger(server, player).giveFreeSpins(std::atoi(count.c_str()));
    });
    registerSubscriptions(server);
}

} // namespace sandbox::game
