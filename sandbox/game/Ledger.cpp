#include "sandbox/game/Ledger.h"

#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "proto/rating.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>
#include <limits>

namespace sandbox::game {

namespace {

namespace items = proto::items;
namespace main = proto::main;
using proto::common::Resources;
using Kind = proto::common::reward::Id;

// Types of announcements.
constexpr int NEW_LEVEL = 7;
constexpr int NEW_AVATAR = 49;
constexpr int NEW_MEDAL = 46;
constexpr int NEW_SKIN = 63;
constexpr int NEW_PET = 67;
constexpr int MEDAL_REWARD = 68;
constexpr int NEW_LEAGUE = 70; ///< And the league's id.
constexpr int COINS_OF_LEAGUE = 100;
constexpr int DIAMONDS_FOR_LOOK = 50;                  ///< When he has it already.
constexpr int WHOLE_PET = 2;                           ///< The level that a pet has when all of its copies are there.
constexpr int FOOD_FOR_COPY = 2;                       ///< Of a pet that is whole.
constexpr int NOT_ENOUGH = -200;                       ///< Less the resource's id.
constexpr int64_t SHORT_SUBSCRIPTION = 2 * 86'400'000; ///< Milliseconds.
constexpr int SECONDS_A_DAY = 86'400;
constexpr int64_t ON_TOP_OF_DAYS = 3'600'000;

} // namespace

Ledger::~Ledger() {
    earnMedals();
    earnSkins();
    completeQuests();
    tellItems();
    for (const int id : _learnedSpells) {
        main::SpellLearnedEvent event;
        event.set_spell_id(uint32_t(id));
        event.set_level(uint32_t(_player.spells[id]));
        _server.tell(_player.id, event);
    }
    for (const int id : _newSkins) {
        main::NewSkinEvent event;
        event.set_avatar_id(id);
        _server.tell(_player.id, event);
    }
    if (_isBalanceChanged) {
        main::BalanceChangedEvent event;
        event.mutable_new_balance()->Add(_player.balance.begin(), _player.balance.end());
        _server.tell(_player.id, event);
    }
    if (!_completedQuests.empty()) { // Before the counters: with them the rows are drawn anew.
        proto::daily::DailyQuestCompletedEvent event;
        event.mutable_completed_quests()->Add(_completedQuests.begin(), _completedQuests.end());
        _server.tell(_player.id, event);
    }
    if (!_changedTriggers.empty()) {
        main::TriggerValuesChangedEvent event;
        for (const int id : _changedTriggers) {
            auto& value = *event.add_new_values();
            value.set_trigger_id(id);
            value.set_value(_player.triggers[id]);
        }
        _server.tell(_player.id, event);
    }
    if (_areSkillsChanged) {
        main::SkillCacheChangedEvent event;
        fillSkills(_player, *event.mutable_skill_cache_info());
        _server.tell(_player.id, event);
    }
    for (const int id : _changedMedals) {
        const auto& medal = _player.medals[id];
        main::MedalStateChangedEvent event;
        event.set_medal_id(id);
        event.set_achived(true);
        event.set_rank_id(medal.rankId);
        event.set_reward_taken(medal.isRewardTaken);
        _server.tell(_player.id, event);
    }
    if (!_openedContent.empty()) {
        main::ContentUnlockedEvent event;
        event.mutable_content_ids()->Add(_openedContent.begin(), _openedContent.end());
        _server.tell(_player.id, event);
    }
    if (_areFreeSpinsChanged) {
        proto::daily::SlotMachineTicketsChangedEvent event;
        event.set_count(_player.dailyGifts.freeSpins);
        _server.tell(_player.id, event);
    }
    for (const auto& [itemId, seconds] : _newSubscriptions) {
        proto::daily::NewIntervalRewardEvent event;
        event.set_item_id(itemId);
        event.set_duration(seconds);
        _server.tell(_player.id, event);
    }
    if (_isRatingChanged) {
        proto::rating::UserRatingChangedEvent event;
        event.set_rating(uint32_t(_player.rating));
        _server.tell(_player.id, event);
    }
}

void Ledger::tellItems() {
    for (const auto& item : _player.items)
        if (_changedItems.contains(item.id)) {
            items::NewArtifactEvent event;
            event.set_slot_id(0);
            *event.mutable_art_info() = artifactOf(*_server.dictionary(), item);
            _server.tell(_player.id, event);
        }
    for (const int itemId : _takenItems) {
        items::DelArtifactEvent event;
        event.set_artifact_id(itemId);
        _server.tell(_player.id, event);
    }
    for (const auto& chest : _player.timerChests)
        if (_newTimerChests.contains(chest.id)) {
            items::NewUnlockableContainerEvent event;
            *event.mutable_container_info() = timerChestOf(_server, chest);
            _server.tell(_player.id, event);
        }
    for (const auto& chest : _player.timerChests)
        if (_advancedTimerChests.contains(chest.id)) {
            items::UnlockableContainerAdvancedEvent event;
            event.set_artifact_id(chest.id);
            event.set_new_backtimer(timerChestOf(_server, chest).art_info().container_backtimer());
            _server.tell(_player.id, event);
        }
    for (const int chestId : _takenTimerChests) {
        items::UnlockableContainerRemovedEvent event;
        event.set_artifact_id(chestId);
        _server.tell(_player.id, event);
    }
}

void Ledger::give(const Rewards& rewards) {
    for (const auto& reward : rewards)
        give(Gift{reward.reward_id(), {reward.params().begin(), reward.params().end()}});
}

void Ledger::give(const Gift& gift) {
    const auto& [kind, params] = gift;
    if (kind == Kind::RESOURCES) {
        for (size_t i = 0; i < params.size(); ++i)
            giveResource(int(i) + 1, params[i]);
    } else if (kind == Kind::GIVE_RATING_POINTS && !params.empty()) {
        changeRating(params[0]);
    } else if (kind == Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED && params.size() > 1) {
        giveItem(params[0], params[1]);
    } else if (kind == Kind::GIVE_ARTIKUL_UNBOUNDED) {
        for (const int id : params)
            giveItem(id, copiesOfWhole(id));
    } else if (kind == Kind::GIVE_UNLOCKABLE_CONTAINER && !params.empty()) {
        giveItem(params[0]);
    } else if (kind == Kind::UNLOCKABLE_CONTAINER_ADVANCED && !params.empty()) {
        advanceTimerChest(params[0]);
    } else if (kind == Kind::GIVE_SLOT_MACHINE_TICKETS && !params.empty()) {
        giveFreeSpins(params[0]);
    } else if (kind == Kind::INTERVAL_REWARD && params.size() > 1) {
        subscribe(params[0], params[1]);
    } else if (kind == Kind::GIVE_AVATAR_SKIN && params.size() > 1) {
        if (!openSkin(params[0], params[1]))
            giveResource(Resources::DIAMONDS, DIAMONDS_FOR_LOOK);
    }
}

/// A league is celebrated when he comes there for the first time.
void Ledger::changeRating(int points) {
    _isRatingChanged = true;
    _player.rating = std::max(0, _player.rating + points);
    const int before = std::exchange(_player.bestRating, std::max(_player.bestRating, _player.rating));
    const auto& leagues = _server.dictionary()->ratingRanksList; // The highest first.
    const auto own = std::ranges::find_if(
        leagues, [this](const auto& league) { return int(league->threshold()) <= _player.bestRating; });
    if (own == leagues.end() || int((*own)->threshold()) <= before)
        return;
    announce(_server, _player,
        {.typeId = NEW_LEAGUE + int((*own)->rank()), .gifts = {{Kind::RESOURCES, {COINS_OF_LEAGUE}}}});
}

int Ledger::charge(const Amounts& price) {
    for (int id = 1; id <= price.size(); ++id)
        if (price[id - 1] > proto::Amounts::at(_player.balance, id))
            return NOT_ENOUGH - id;
    for (int id = 1; id <= price.size(); ++id)
        giveResource(id, -price[id - 1]);
    _server.countPayment(price);
    return 0;
}

int Ledger::newItemId() const {
    int last = 0;
    const auto count = [&last](int id) { last = std::max(last, id); };
    for (const auto& item : _player.items)
        count(item.id);
    for (const auto& [slotId, potion] : _player.belt)
        count(potion.id);
    for (const auto& worn : _player.wornItems)
        count(worn.item.id);
    for (const auto& chest : _player.timerChests)
        count(chest.id);
    for (const auto* taken : {&_takenItems, &_takenTimerChests})
        if (!taken->empty())
            count(*taken->rbegin());
    return last + 1;
}

/// What can be stacked joins what is there; all else comes one by one.
void Ledger::giveItem(int artikulId, int count) {
    const auto artikul = _server.dictionary()->itemArtikuls.find(artikulId);
    if (!artikul || count <= 0)
        return;
    if (artikul->container().container_backtimer() > 0) {
        for (int i = 0; i < count; ++i)
            giveTimerChest(artikulId);
        return;
    }
    if (artikul->type_id() == items::ItemTypes::ITEM_TYPE_PET) {
        givePet(*artikul, count);
        return;
    }
    if (artikul->type_id() <= items::ItemTypes::ITEM_TYPE_RELIC && !_player.findItem(artikulId))
        learnCard(*artikul);
    const bool isStackable = artikul->flags() & main::dictionaryData::itemArtikul::Flags::FLAG_STACKABLE;
    const auto stack = std::ranges::find(_player.items, artikulId, &Item::artikulId);
    if (isStackable && stack != _player.items.end()) {
        stack->count += count;
        _changedItems.insert(stack->id);
        return;
    }
    for (int i = 0; i < (isStackable ? 1 : count); ++i) {
        const int id = newItemId();
        _player.items.push_back({id, artikulId, isStackable ? count : 1});
        _changedItems.insert(id);
    }
}

/// Of a pet; all else is whole at once.
int Ledger::copiesOfWhole(int artikulId) const {
    const auto artikul = _server.dictionary()->itemArtikuls.find(artikulId);
    const bool isPet = artikul && artikul->type_id() == items::ItemTypes::ITEM_TYPE_PET;
    return isPet && !artikul->artikul_levels().empty() ? artikul->artikul_levels(0).requirement_count() : 1;
}

/// Copies of a pet make it whole. Who has it already gets food for it.
void Ledger::givePet(const Artikul& artikul, int count) {
    const int needed = copiesOfWhole(artikul.artikul_id());
    const Item* known = _player.findItem(artikul.artikul_id());
    const int missing = known ? std::max(0, needed - known->count) : needed;
    giveResource(Resources::PET_FOOD, FOOD_FOR_COPY * std::max(0, count - missing));
    if (missing == 0)
        return;
    auto pet = std::ranges::find(_player.items, artikul.artikul_id(), &Item::artikulId);
    if (pet == _player.items.end())
        pet = _player.items.insert(pet, {newItemId(), artikul.artikul_id(), 0});
    pet->count = std::min(needed, pet->count + count);
    _changedItems.insert(pet->id);
    if (pet->count < needed)
        return;
    pet->level = WHOLE_PET;
    announce(_server, _player,
        {.typeId = NEW_PET,
            .numbers = {artikul.spell_id()},
            .gifts = {{Kind::GIVE_ARTIKUL_UNBOUNDED, {artikul.artikul_id()}}},
            .areGiftsTaken = true});
}

/// A new card teaches its spell. With the last one of its avatar, the avatar can be played.
void Ledger::learnCard(const Artikul& artikul) {
    learnSpell(artikul.spell_id(), 1);
    const auto cult = _server.dictionary()->cultsByArtikul.find(artikul.artikul_id());
    const auto group = cult ? _server.dictionary()->artikulGroups.find(cult->artikul_group_id()) : nullptr;
    if (!group || !std::ranges::all_of(
                      group->artikul_ids(), [&](int id) { return id == artikul.artikul_id() || _player.findItem(id); }))
        return;
    setTrigger(Trigger::UNTRAINED + cult->cult_id(), 1);
    announce(_server, _player, {.typeId = NEW_AVATAR, .numbers = {cult->cult_id()}, .areGiftsTaken = true});
}

void Ledger::learnSpell(int spellId, int level) {
    _player.spells[spellId] = level;
    _learnedSpells.insert(spellId);
}

void Ledger::raiseSkills(const Amounts& skills) {
    proto::Amounts::add(_player.skills, skills);
    _areSkillsChanged = true;
}

bool Ledger::openSkin(int cultId, int gender) {
    const auto skin = _server.dictionary()->avatarsByCultAndGender.find({cultId, gender});
    auto& genders = _player.wardrobes[cultId].genders;
    if (!skin || std::ranges::count(genders, gender) > 0)
        return false;
    genders.push_back(gender);
    _newSkins.insert(skin->avatar_id());
    announce(_server, _player, {.typeId = NEW_SKIN, .numbers = {skin->avatar_id(), cultId}, .areGiftsTaken = true});
    return true;
}

void Ledger::giveFreeSpins(int count) {
    _player.dailyGifts.freeSpins += count;
    _areFreeSpinsChanged = true;
}

void Ledger::subscribe(int itemId, int seconds) {
    const int64_t now = _server.wallMilliseconds();
    auto& subscription = _player.subscriptions[itemId];
    if (subscription.until <= now)
        subscription = {now, now}; // The first reward comes at once.
    const bool isNew = subscription.until == now;
    subscription.until += seconds * int64_t(1'000);
    if (seconds >= SECONDS_A_DAY)
        subscription.onTop = ON_TOP_OF_DAYS;
    if (subscription.until - now > SHORT_SUBSCRIPTION)
        subscription.isEndTold = false;
    else if (isNew)
        subscription.isEndTold = true; // Who never has much of it needs no warning.
    _newSubscriptions[itemId] += seconds;
    if (itemId == Subscription::PREMIUM)
        setTrigger(Trigger::PREMIUM, 1);
}

void Ledger::giveTimerChest(int artikulId) {
    const int id = newItemId();
    _player.timerChests.push_back({id, artikulId});
    _newTimerChests.insert(id);
}

/// The one whose countdown runs.
void Ledger::advanceTimerChest(int minutes) {
    for (auto& chest : _player.timerChests)
        if (chest.opensAt > _server.wallMilliseconds()) {
            chest.opensAt -= minutes * int64_t(60'000);
            _advancedTimerChests.insert(chest.id);
        }
}

void Ledger::takeItem(int itemId) {
    std::erase_if(_player.items, [itemId](const Item& item) { return item.id == itemId; });
    _takenItems.insert(itemId);
}

void Ledger::takeTimerChest(int chestId) {
    std::erase_if(_player.timerChests, [chestId](const TimerChest& chest) { return chest.id == chestId; });
    _takenTimerChests.insert(chestId);
}

void Ledger::giveResource(int id, int amount) {
    if (amount == 0)
        return;
    _player.balance.resize(std::max(_player.balance.size(), size_t(id)));
    int& held = _player.balance[size_t(id) - 1];
    held = int(std::min(int64_t(held) + amount, int64_t(std::numeric_limits<int>::max())));
    _isBalanceChanged = true;
    if (id == Resources::EXPERIENCE) {
        addToTrigger(Trigger::EXPERIENCE, amount);
        reachLevels();
    }
}

int Ledger::trigger(int id) const {
    const auto found = _player.triggers.find(id);
    return found == _player.triggers.end() ? 0 : found->second;
}

void Ledger::setTrigger(int id, int value) {
    if (trigger(id) == value)
        return;
    if (const int today = id + Trigger::TODAY; _server.dictionary()->triggers.find(today))
        setTrigger(today, trigger(today) + value - trigger(id));
    _player.triggers[id] = value;
    _changedTriggers.insert(id);
}

bool Ledger::areMet(const Restrictions& restrictions) const {
    return std::ranges::all_of(restrictions, [&](const auto& each) {
        const int value = trigger(each.trigger_id());
        return (!each.has_lower_bound() || value >= each.lower_bound()) &&
               (!each.has_upper_bound() || value <= each.upper_bound());
    });
}

void Ledger::reachLevels() {
    for (;;) {
        const auto next = _server.dictionary()->userLevels.find(_player.level + 1);
        if (!next || !areMet(next->restrictions()))
            return;
        ++_player.level;
        _player.skills[0] = _player.level;
        _areSkillsChanged = true;
        setTrigger(Trigger::LEVEL, _player.level);
        openContent();
        give(next->rewards());
        offerForLevel(_server, _player, _player.level);
        announce(_server, _player, {.typeId = NEW_LEVEL, .numbers = {_player.level}, .areGiftsTaken = true},
            next->rewards());
    }
}

void Ledger::openContent() {
    const auto dictionary = _server.dictionary();
    std::erase_if(_player.contentLock, [&](int id) {
        const auto lock = dictionary->contentLocks.find(id);
        const bool isOpen = !lock || areMet(lock->restrictions());
        if (isOpen)
            _openedContent.insert(id);
        return isOpen;
    });
}

/// One rank at a time: who has not taken his reward does not reach the next.
void Ledger::earnMedals() {
    if (_changedTriggers.empty() && _changedMedals.empty())
        return;
    for (const auto& medal : _server.dictionary()->medals.all()) {
        const int id = medal->medal_id();
        const auto state = _player.medals.find(id);
        const int reached = state == _player.medals.end() ? 0 : state->second.rankId;
        if (reached >= medal->medal_ranks_size() || (reached > 0 && !state->second.isRewardTaken) ||
            !areMet(medal->medal_ranks(reached).restrictions()))
            continue;
        _player.medals[id] = {reached + 1, false};
        _changedMedals.insert(id);
        if (reached > 0) // The first ones come all on the first evening.
            announce(_server, _player, {.typeId = NEW_MEDAL, .numbers = {id, reached + 1}, .areGiftsTaken = true});
    }
}

void Ledger::earnSkins() {
    if (_changedTriggers.empty())
        return;
    for (const auto& skin : _server.dictionary()->avatars.all())
        if (!skin->restrictions().empty() && areMet(skin->restrictions()))
            openSkin(skin->cult_id(), skin->gender());
}

void Ledger::completeQuests() {
    if (_changedTriggers.empty())
        return;
    for (auto& quest : _player.quests) {
        const auto record = _server.dictionary()->dailyQuests.find(quest.id);
        if (quest.isCompleted || !record || !areMet(record->quest_conditions()))
            continue;
        quest.isCompleted = true;
        _completedQuests.insert(quest.id);
    }
}

bool Ledger::takeMedalReward(int medalId) {
    const auto medal = _server.dictionary()->medals.find(medalId);
    const auto state = _player.medals.find(medalId);
    if (!medal || state == _player.medals.end() || state->second.isRewardTaken)
        return false;
    state->second.isRewardTaken = true;
    _changedMedals.insert(medalId);
    announce(_server, _player, {.typeId = MEDAL_REWARD, .numbers = {medalId, state->second.rankId}},
        medal->medal_ranks(state->second.rankId - 1).rewards());
    return true;
}

} // namespace sandbox::game
