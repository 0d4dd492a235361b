#include "sandbox/game/evenings/Regular.h"

#include "proto/Dictionary.h"
#include "proto/combat.pb.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/campaign.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/events.pb.h"
#include "proto/main.pb.h"
#include "proto/rating.pb.h"
#include "proto/services.pb.h"
#include "proto/shop.pb.h"
#include "proto/tournaments.pb.h"
#include "sandbox/game/Artikuls.h"
#include "sandbox/game/modules/Modules.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace sandbox::game {

namespace {

using namespace proto;
using common::Resources;
using Types = items::ItemTypes;
using combat::UserSkills;

constexpr int64_t DAY = 86'400'000;
constexpr int TOURNAMENT_LOCK = 25;
constexpr int TOURNAMENT_FROM = 15; ///< Who plays less than so many duels has no time for it.
constexpr int LAST_LESSON = 5;
constexpr int PLACES_AN_EVENING = 3;
constexpr int MOST_TRIES = 10;
constexpr int MOST_SPINS = 200; ///< In an evening.
constexpr int FIRST_BELT_SLOT = 7;
constexpr int SAFE_CHANCE = 60; ///< Of 100, for a rune that may break.
constexpr int PLENTY = 4;       ///< Who has so many times the price risks more.

// What the bank and the shop sell; who prices them anew sees here who can do without.
constexpr int PREMIUM_WEEK = 51;
constexpr int DIAMONDS_FOR_MONEY = 12;
constexpr int WOODEN_CHEST = 1, GOLDEN_CHEST = 3;

} // namespace

Regular::Regular(GameServer& server, platform::Loop& loop, int duels, Habit habit)
    : _server(server), _loop(loop), _duels(duels), _habit(habit) {
    Player& created = server.createPlayer();
    _id = created.id;
    created.nick = "Regular";
    created.deviceKey = "regular" + std::to_string(_id);
    _client = std::make_unique<DirectClient>(server, created.deviceKey);
    noteNews();
}

int Regular::amount(int resourceId) {
    return Amounts::at(player().balance, resourceId);
}

std::shared_ptr<const Regular::Artikul> Regular::artikulOf(const Item& item) const {
    return _server.dictionary()->itemArtikuls.find(item.artikulId);
}

/// Notes what is lacking.
bool Regular::canPay(const google::protobuf::RepeatedField<int32_t>& price) {
    for (int id = 1; id <= price.size(); ++id)
        if (price[id - 1] > amount(id)) {
            if (const auto resource = _server.dictionary()->resources.find(id))
                _evening.wants.insert(resource->title());
            return false;
        }
    return true;
}

Evening Regular::spendEvening() {
    _evening = {};
    _spins = 0;
    const int64_t begin = _server.wallMilliseconds();
    _client->ask<daily::getDailyQuestsAndTimer>();
    _client->ask<daily::checkTime>();
    _client->ask<daily::giveDailyReward>();
    _client->ask<daily::checkIntervalRewards>();
    for (int news = 1; news <= 5; ++news)
        _client->order<events::getNewsRewards>(news);
    if (_habit == Habit::PAYING)
        pay();
    while (player().dailyGifts.freeSpins > 0)
        spin();
    if (_days++ == 0)
        learn();
    else
        travel();

    for (int i = 0; i < _duels; ++i) {
        collect();
        openChests(false);
        spend();
        const auto& locked = player().contentLock;
        const bool isInTournament =
            _duels >= TOURNAMENT_FROM && i >= _duels / 2 && std::ranges::count(locked, TOURNAMENT_LOCK) == 0;
        if (!isInTournament || !fight<tournaments::putTournamentRequest>())
            fight<combat::putPvpRequest>();
    }
    collect();
    openChests(true);
    spend();

    const Player& now = player();
    _evening.level = now.level;
    _evening.rating = now.rating;
    _evening.places = int(now.wonCombats.size());
    _evening.balance = now.balance;
    noteNews();
    _loop.advance(begin + DAY - _server.wallMilliseconds());
    return _evening;
}

void Regular::pay() {
    const auto buy = [&](int optionId) {
        const nlohmann::json order{{"orderId", std::to_string(_id) + "." + std::to_string(++_payments)},
            {"productId", std::to_string(optionId)}};
        acceptReceipt(
            _server, {{"userId", std::to_string(_id)},
                         {"receipt", nlohmann::json{{"signedData", order.dump()}, {"signature", "local"}}.dump()}});
    };
    if (_days % 7 == 0)
        buy(PREMIUM_WEEK);
    if (_days == 0)
        buy(DIAMONDS_FOR_MONEY);
}

void Regular::learn() {
    for (int lesson = 1; lesson <= LAST_LESSON; ++lesson)
        for (int tries = 0; tries < MOST_TRIES && std::ranges::count(player().wonCombats, lesson) == 0; ++tries)
            fight<combat::putPveRequest>(lesson);
}

/// Behind the gate he tries each evening what comes next.
void Regular::travel() {
    const auto isWon = [&](int id) { return std::ranges::count(player().wonCombats, id) > 0; };
    const auto places = _server.dictionary()->pveCombats.all();
    for (int i = 0; i < PLACES_AN_EVENING; ++i) {
        const auto next = std::ranges::find_if(
            places, [&](const auto& place) { return !isWon(place->combat_id()) && isWon(place->prev_combat_id()); });
        if (next != places.end())
            fight<combat::putPveRequest>((*next)->combat_id());
    }
}

/// What he sees of himself and of his opponent when the duel begins.
DuelOfRegular Regular::look() const {
    DuelOfRegular duel;
    const auto state = _client->ask<combat::getGameInfo>();
    for (const auto& player : state.game_info().players()) {
        const size_t side = player.user_id() == _id ? 0 : 1;
        for (const int skill : {UserSkills::US_ATTACK, UserSkills::US_HEALING, UserSkills::US_WILL})
            duel.skills[side] += Amounts::at(player.user_skills(), skill);
        duel.skills[side] /= 3;
        duel.health[side] = Amounts::at(player.user_skills(), UserSkills::US_MAX_HEALTH);
        duel.isAgainstGuardian |= std::ranges::any_of(_server.dictionary()->ratingRanksList,
            [&](const auto& league) { return league->boss_bot_id() == player.user_id(); });
    }
    return duel;
}

/// False when there is nobody to fight with.
template <class Search>
bool Regular::fight(int id) {
    _client->order<Search>(id);
    using common::Activities;
    DuelOfRegular duel;
    for (int seconds = 0; seconds < 7'200; ++seconds) {
        const auto activity = _client->ask<main::getUserState>().activity().activity();
        if (activity == Activities::IDLING)
            return false;
        if (activity == Activities::FIGHTING_IN_COMBAT && seconds % 30 < 12) {
            if (duel.health[0] == 0)
                duel = look();
            _client->ask<combat::readyToCombat>();
        }
        if (activity == Activities::WINNING_COMBAT || activity == Activities::LOSING_COMBAT) {
            duel.isWon = activity == Activities::WINNING_COMBAT;
            if (!std::is_same_v<Search, combat::putPveRequest>)
                _evening.duels.push_back(duel);
            _client->ask<main::clearWinnerLoserStates>();
            return true;
        }
        _loop.advance(1'000);
    }
    throw std::runtime_error("A duel does not end");
}

// --- What he has earned ---

void Regular::collect() {
    const auto dictionary = _server.dictionary();
    for (const auto& quest : std::vector(player().quests))
        if (quest.isCompleted)
            _client->order<daily::finishDailyQuest>(quest.id);
    std::vector<int> told;
    for (const auto& announcement : player().announcements)
        told.push_back(announcement.number);
    for (const int number : told) {
        _client->order<events::getEventReward>(number);
        _client->order<events::readEvent>(number);
    }
    for (const auto& [id, medal] : std::map(player().medals))
        if (!medal.isRewardTaken)
            _client->order<main::takeMedalReward>(id);
    for (const auto& achievement : dictionary->ratingAchievementsList)
        if (int(achievement->rating()) <= player().bestRating &&
            std::ranges::count(player().takenAchievements, achievement->achievement_id()) == 0)
            _client->order<rating::takeRatingAchievementRewards>(achievement->achievement_id());
    _server.world();
    if (player().race.finishedPlace > 0)
        _client->ask<rating::takeMiniRatingReward>();
}

/// One opens after the other: the quick ones while he plays, the longest one over night.
void Regular::openChests(bool isLeaving) {
    for (bool isOpening = true; std::exchange(isOpening, false);)
        for (const auto& item : player().items)
            if (const auto artikul = artikulOf(item); artikul && artikul->has_container()) {
                isOpening = open<items::openContainer>(item.id);
                break;
            }
    for (const auto& chest : std::vector(player().timerChests))
        if (chest.opensAt != 0 && chest.opensAt <= _server.wallMilliseconds())
            open<items::openUnlockedContainer>(chest.id);
    auto waiting = player().timerChests;
    std::ranges::sort(waiting, {}, [&](const TimerChest& chest) {
        const int seconds = _server.dictionary()->itemArtikuls.find(chest.artikulId)->container().container_backtimer();
        return isLeaving ? -seconds : seconds;
    });
    if (!waiting.empty() && std::ranges::none_of(waiting, [](const auto& chest) { return chest.opensAt != 0; }))
        _client->order<items::startUnlockingContainer>(waiting.front().id);
}

template <class Command>
bool Regular::open(int chestId) {
    typename Command::Request request;
    request.set_artifact_id(chestId);
    const auto answer = _client->ask<Command>(request);
    if (answer.error_code() < 0)
        return false;
    ++_evening.chests;
    _evening.idleChests += std::ranges::none_of(answer.container_rewards(), [&](const auto& each) {
        const auto artikul = _server.dictionary()->itemArtikuls.find(Amounts::at(each.reward().params(), 1));
        return each.reward().reward_id() == common::reward::Id::GIVE_ARTIKUL_QUANTITY_UNBOUNDED &&
               each.refund_size() == 0 && artikul && artikul->type_id() != Types::ITEM_TYPE_ELIXIR;
    });
    return true;
}

/// False when he can't pay it.
bool Regular::spin() {
    const auto answer = _client->ask<daily::useSlotMachine>();
    for (const auto& reward : answer.rewards())
        if (reward.reward_id() == common::reward::Id::JACKPOT)
            _evening.jackpots.push_back(Amounts::at(reward.params(), Resources::DIAMONDS));
    return answer.error() == 0;
}

// --- What he does with it ---

void Regular::spend() {
    chooseAvatar();
    upgradeCards();
    improveRunes();
    keepPet();
    fillBelt();
    shop();
}

int Regular::strengthOf(int cultId) {
    const auto cult = _server.dictionary()->cults.find(cultId);
    int strength = 0;
    for (const int id : _server.dictionary()->artikulGroups.find(cult->artikul_group_id())->artikul_ids()) {
        const Item* card = player().findItem(id);
        if (!card)
            return 0;
        strength += card->level;
    }
    return strength;
}

void Regular::chooseAvatar() {
    int best = player().cultId;
    for (const auto& cult : _server.dictionary()->cults.all())
        if (strengthOf(cult->cult_id()) > strengthOf(best))
            best = cult->cult_id();
    if (best == player().cultId)
        return;
    services::changeUserInfo::Request request;
    request.mutable_user_info()->set_cult_id(best);
    _client->ask<services::changeUserInfo>(request);
    for (int tries = 0; tries < MOST_TRIES && player().triggers[Trigger::UNTRAINED + best]; ++tries)
        fight<combat::putPveRequest>(1);
}

/// Those of his avatar first. Others only when enough is left for these.
void Regular::upgradeCards() {
    _saving = 0;
    const auto cult = _server.dictionary()->cults.find(player().cultId);
    const auto& own = _server.dictionary()->artikulGroups.find(cult->artikul_group_id())->artikul_ids();
    for (const bool isOwn : {true, false})
        for (const auto& card : std::vector(player().items)) {
            const auto artikul = artikulOf(card);
            if (!artikul || !isCard(*artikul) || (std::ranges::count(own, card.artikulId) > 0) != isOwn)
                continue;
            for (const auto& next : artikul->artikul_levels()) {
                if (next.level() != card.level + 1 || card.count < next.requirement_count())
                    continue;
                const int price = Amounts::at(next.upgrading_price(), Resources::COINS);
                if (canPay(next.upgrading_price()) && amount(Resources::COINS) >= price + (isOwn ? 0 : _saving))
                    _client->order<items::upgradeItem>(card.id);
                else if (_saving == 0 || (isOwn && price < _saving))
                    _saving = price;
            }
        }
}

void Regular::improveRunes() {
    const auto put = [&](int type) {
        for (const auto& item : std::vector(player().items))
            if (const auto artikul = artikulOf(item); artikul && artikul->type_id() == type) {
                items::equipRune::Request request;
                request.set_cult_id(player().cultId);
                request.set_artifact_id(item.id);
                _client->ask<items::equipRune>(request);
            }
    };
    put(Types::ITEM_TYPE_RUNE);
    put(Types::ITEM_TYPE_PET);
    for (const auto& worn : std::vector(player().wornItems)) {
        const auto artikul = artikulOf(worn.item);
        if (worn.cultId != player().cultId || !artikul || !artikul->has_rune_rule_id())
            continue;
        for (const auto& next : _server.dictionary()->runeLevelsByRule.find(artikul->rune_rule_id()))
            if (next->level() == worn.item.level + 1 && canPay(next->price()) &&
                (next->chance() >= SAFE_CHANCE ||
                    amount(Resources::ONYX) >= PLENTY * Amounts::at(next->price(), Resources::ONYX)))
                _client->order<items::upgradeRune>(worn.item.id);
    }
}

void Regular::keepPet() {
    for (const auto& worn : std::vector(player().wornItems))
        if (worn.cultId == player().cultId && worn.item.hunger >= 5 && _client->order<items::feedPet>(worn.item.id) < 0)
            _evening.wants.insert(_server.dictionary()->resources.find(Resources::PET_FOOD)->title());
}

void Regular::fillBelt() {
    for (int slot = FIRST_BELT_SLOT; slot <= player().lastOpenBeltSlot; ++slot) {
        if (player().belt.contains(slot))
            continue;
        const auto potion = std::ranges::find_if(player().items, [&](const Item& item) {
            const auto artikul = artikulOf(item);
            return artikul && artikul->type_id() == Types::ITEM_TYPE_ELIXIR;
        });
        if (potion == player().items.end())
            return;
        items::equipElixirToBelt::Request request;
        request.set_artifact_id(potion->id);
        request.set_slot_id(slot);
        _client->ask<items::equipElixirToBelt>(request);
    }
}

/// Chests may bring the cards that another avatar lacks. What the next upgrade costs is not touched.
void Regular::shop() {
    for (; _habit == Habit::GAMBLING && _spins < MOST_SPINS && spin(); ++_spins)
        openChests(false);
    const auto buy = [&](int offer) { return _client->order<shop::shopBuyPremiumItem>(offer) >= 0; };
    const auto isBought = [&] {
        return buy(GOLDEN_CHEST) || (amount(Resources::COINS) >= _saving + 200 && buy(WOODEN_CHEST));
    };
    while (isBought())
        openChests(false);
    const auto goods = _client->ask<tournaments::tournamentShopGetInfo>();
    for (const auto& item : goods.items())
        _client->order<tournaments::tournamentShopBuyItem>(item.item_id());
}

// --- What is new ---

void Regular::noteNews() {
    const auto note = [&](const std::string& what) {
        if (_known.insert(what).second)
            _evening.news.insert(what);
    };
    const auto dictionary = _server.dictionary();
    const auto look = [&](const Item& item) {
        const auto artikul = artikulOf(item);
        if (!artikul)
            return;
        if (isCard(*artikul)) {
            ++_evening.cards[size_t(std::clamp(item.level, 1, 4)) - 1];
            note(artikul->title() + (item.level > 1 ? " " + std::to_string(item.level) : ""));
        } else if (artikul->type_id() == Types::ITEM_TYPE_RUNE) {
            ++_evening.runes;
            note(artikul->title() + " " + std::to_string(item.level));
        } else if (artikul->type_id() == Types::ITEM_TYPE_PET && item.level > 1) {
            ++_evening.pets;
            note(artikul->title());
        }
    };
    std::ranges::for_each(player().items, look);
    for (const auto& worn : player().wornItems)
        look(worn.item);
    for (const auto& cult : dictionary->cults.all())
        if (strengthOf(cult->cult_id()) > 0) {
            ++_evening.avatars;
            note("*" + cult->title());
        }
    for (const auto& [id, medal] : player().medals)
        note(dictionary->medals.find(id)->title() + " " + std::to_string(medal.rankId));
    for (const auto& [cultId, wardrobe] : player().wardrobes)
        for (const int gender : wardrobe.genders)
            if (const auto skin = dictionary->avatarsByCultAndGender.find({cultId, gender}); skin && gender > 0)
                note(skin->title());
    for (const auto& league : dictionary->ratingRanksList)
        if (int(league->threshold()) <= player().rating) {
            _evening.league = league->title();
            note(league->title());
            break;
        }
}

} // namespace sandbox::game
