#include "platform/Random.h"
#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/media.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>
#include <cmath>

namespace sandbox::game {

namespace {

namespace items = proto::items;
namespace records = proto::main::dictionaryData;
using proto::Amounts;
using proto::common::Resources;
using ArtSkills = items::ArtSkills;
using Kind = proto::common::reward::Id;
using Types = items::ItemTypes;
using Price = google::protobuf::RepeatedField<int32_t>;

constexpr int FIRST_BELT_SLOT = 7;
constexpr int LAST_BELT_SLOT = 10;
constexpr int BAG = 0;
constexpr int COLLECTED = 2; ///< The level of a pet that is whole.
constexpr int BREAKING = 25; ///< So many of a hundred runes break when they fail to grow.
constexpr int POWER = 51;    ///< The skill from which others are reckoned.
constexpr int DIAMOND_IN_COINS = 40;

/// What a player does with his things. They come and go by events, which follow the answer.
class Things {
public:
    explicit Things(Call& call) : _server(call.server), _player(call.player) {}
    Things(GameServer& server, Player& player) : _server(server), _player(player) {}

    void list(items::getUserItemsInfo::Response& answer);
    Price convert(const Price& price) const;

    int upgradeCard(int itemId);
    int putOnBelt(int itemId, int slotId);
    int takeOffBelt(int itemId);
    int openBeltSlot();

    int putOn(int itemId, int cultId);
    int takeOff(int itemId);
    void upgradeRune(int itemId, bool isCertain, items::upgradeRune::Response& answer);
    int feed(int itemId);
    int destroy(int itemId);

    /// As the client should know it now, wherever it is.
    void tellChanged(const Item& item);
    void tellGone(int itemId);

private:
    std::shared_ptr<const records::ItemArtikul> artikulOf(const Item& item) const {
        return _server.dictionary()->itemArtikuls.find(item.artikulId);
    }
    std::shared_ptr<const records::RuneLevel> runeLevel(const records::ItemArtikul& artikul, int level) const;
    /// In the bag or worn; null when there is none.
    Item* find(int itemId);
    std::vector<Item>::iterator findInBag(int itemId) { return std::ranges::find(_player.items, itemId, &Item::id); }
    std::vector<WornItem>::iterator findWorn(int itemId) {
        return std::ranges::find(_player.wornItems, itemId, [](const WornItem& worn) { return worn.item.id; });
    }
    /// Resources that are lacking may be paid with diamonds.
    int charge(Ledger& ledger, const Price& price) { return ledger.charge(convert(price)); }
    void raiseSkills(Ledger& ledger, const Price& skills);

    void putInBag(const Item& item);
    void tell(const Message& event) { _server.tell(_player.id, event); }
    void tellNew(const Item& item, int slotId);
    void tellWorn(const WornItem& worn);
    void tellTakenOff(const WornItem& worn);

    GameServer& _server;
    Player& _player;
};

void Things::list(items::getUserItemsInfo::Response& answer) {
    const auto dictionary = _server.dictionary();
    for (const auto& item : _player.items)
        *answer.add_backpack() = artifactOf(*dictionary, item);
    for (int slotId = FIRST_BELT_SLOT; slotId <= LAST_BELT_SLOT; ++slotId) {
        auto& place = *answer.add_belt();
        place.set_slot_id(slotId);
        place.set_is_unlocked(slotId <= _player.lastOpenBeltSlot);
        if (const auto potion = _player.belt.find(slotId); potion != _player.belt.end())
            *place.mutable_artifact() = artifactOf(*dictionary, potion->second);
    }
    const auto add = [&](const WornItem& worn, auto& entry) {
        entry.set_cult_id(worn.cultId);
        entry.set_slot_id(worn.slotId);
        *entry.mutable_artifact() = artifactOf(*dictionary, worn.item);
    };
    for (const auto& worn : _player.wornItems) {
        const auto artikul = artikulOf(worn.item);
        if (artikul && artikul->type_id() == Types::ITEM_TYPE_PET)
            add(worn, *answer.add_equipped_pets());
        else if (artikul)
            add(worn, *answer.add_equipped_runes());
    }
}

Price Things::convert(const Price& price) const {
    const int coins = std::max(0, Amounts::at(price, Resources::COINS));
    const int lacking = coins - std::min(coins, std::max(0, Amounts::at(_player.balance, Resources::COINS)));
    Price converted = price;
    Amounts::add(converted, Resources::COINS, -lacking);
    Amounts::add(converted, Resources::DIAMONDS, lacking / DIAMOND_IN_COINS + (lacking % DIAMOND_IN_COINS > 0));
    return converted;
}

// --- Cards ---

/// Several copies become one of the next level.
int Things::upgradeCard(int itemId) {
    using Errors = items::upgradeItem::Errors;
    const auto card = findInBag(itemId);
    if (card == _player.items.end())
        return Errors::NO_SUCH_ARTIFACT;
    const auto artikul = artikulOf(*card);
    if (!artikul || artikul->type_id() > Types::ITEM_TYPE_RELIC || artikul->artikul_levels().empty())
        return Errors::ITEM_NOT_UPGRADABLE;
    const auto next =
        std::ranges::find(artikul->artikul_levels(), card->level + 1, [](const auto& level) { return level.level(); });
    if (next == artikul->artikul_levels().end())
        return Errors::MAXIMUM_LEVEL;
    if (card->count < next->requirement_count())
        return Errors::NOT_ENOUGH_ITEMS;

    Ledger ledger(_server, _player);
    if (const int code = charge(ledger, next->upgrading_price()); code != 0)
        return code;
    ++card->level;
    card->count -= next->requirement_count() - 1;
    tellChanged(*card);
    ledger.learnSpell(artikul->spell_id(), card->level);
    raiseSkills(ledger, next->add_user_skills().mods());
    ledger.addToTrigger(Trigger::CARDS_UPGRADED, 1);
    ledger.give(next->upgrading_rewards());
    return 0;
}

void Things::raiseSkills(Ledger& ledger, const Price& skills) {
    Price all = skills;
    const int power = Amounts::at(_player.skills, POWER);
    for (const auto& formula : _server.dictionary()->powerFormulas) {
        const auto reckon = [&](int amount) {
            return int(std::floor(double(amount + formula->extra_power()) / formula->power_divider())) *
                   formula->userskill_coeff();
        };
        Amounts::add(all, formula->calc_userskill_id(), reckon(power + Amounts::at(skills, POWER)) - reckon(power));
    }
    ledger.raiseSkills(all);
}

// --- The belt ---

int Things::putOnBelt(int itemId, int slotId) {
    using Errors = items::equipElixirToBelt::Errors;
    if (slotId < FIRST_BELT_SLOT || slotId > LAST_BELT_SLOT)
        return Errors::SLOT_NOT_FOUND;
    if (slotId > _player.lastOpenBeltSlot)
        return Errors::SLOT_LOCKED;
    const auto potion = findInBag(itemId);
    if (potion == _player.items.end() || artikulOf(*potion)->type_id() != Types::ITEM_TYPE_ELIXIR)
        return Errors::NO_SUCH_ARTIFACT;
    const Item moved = *potion;
    _player.items.erase(potion);
    if (const auto former = _player.belt.find(slotId); former != _player.belt.end())
        takeOffBelt(former->second.id);
    _player.belt[slotId] = moved;
    tellGone(itemId);
    tellNew(moved, slotId);
    return 0;
}

int Things::takeOffBelt(int itemId) {
    const auto place = std::ranges::find(_player.belt, itemId, [](const auto& each) { return each.second.id; });
    if (place == _player.belt.end())
        return items::unequipElixirFromBelt::Errors::NO_SUCH_ARTIFACT;
    const Item potion = place->second;
    _player.belt.erase(place);
    tellGone(itemId);
    putInBag(potion);
    return 0;
}

int Things::openBeltSlot() {
    if (_player.lastOpenBeltSlot >= LAST_BELT_SLOT)
        return items::buyBeltSlot::Errors::NO_LOCKED_SLOTS;
    const auto parameter = _server.dictionary()->parameters.find("items.belt_slot_unlock_price");
    Ledger ledger(_server, _player);
    const auto price = Amounts::parse(parameter ? parameter->pvalue() : "");
    if (const int code = ledger.charge(Price(price.begin(), price.end())); code != 0)
        return code;
    items::BeltSlotUnlockedEvent event;
    event.set_slot_id(++_player.lastOpenBeltSlot);
    tell(event);
    return 0;
}

// --- Runes and pets ---

int Things::putOn(int itemId, int cultId) {
    using Errors = items::equipRune::Errors;
    const auto item = findInBag(itemId);
    const auto artikul = item == _player.items.end() ? nullptr : artikulOf(*item);
    if (!artikul)
        return Errors::NO_SUCH_ARTIFACT;
    const int slotId = artikul->slot_id();
    if (slotId == 0)
        return Errors::RUNE_HAS_NO_SLOT;
    if (artikul->type_id() == Types::ITEM_TYPE_PET) {
        if (item->level < COLLECTED)
            return Errors::LEVEL_TOO_LOW;
        if (item->hunger >= Amounts::at(artikul->art_skills(), ArtSkills::AS_MAX_SATIETY))
            return Errors::NOT_ENOUGH_SATIETY;
    }
    const auto& places = _server.dictionary()->runeSlotsByCult.find(cultId);
    const auto place = std::ranges::find(places, slotId, [](const auto& each) { return each->slot_id(); });
    if (place == places.end())
        return Errors::NO_MAXIMAL_SLOTS_DEFINED;
    const auto isThere = [&](const WornItem& worn) { return worn.cultId == cultId && worn.slotId == slotId; };
    if (std::ranges::count_if(_player.wornItems, isThere) >= (*place)->slots_number())
        return Errors::NO_FREE_SLOTS;

    const WornItem worn{cultId, slotId, *item};
    _player.items.erase(item);
    _player.wornItems.push_back(worn);
    tellGone(itemId);
    tellWorn(worn);
    return 0;
}

int Things::takeOff(int itemId) {
    using Errors = items::unequipRune::Errors;
    const auto place = findWorn(itemId);
    if (place == _player.wornItems.end())
        return findInBag(itemId) == _player.items.end() ? Errors::NO_SUCH_ARTIFACT : Errors::RUNE_NOT_IN_SLOTS;
    Ledger ledger(_server, _player);
    if (const int code = ledger.charge(artikulOf(place->item)->rune_unequip_price()); code != 0)
        return code;
    const WornItem worn = *place;
    _player.wornItems.erase(place);
    tellTakenOff(worn);
    putInBag(worn.item);
    return 0;
}

void Things::upgradeRune(int itemId, bool isCertain, items::upgradeRune::Response& answer) {
    using Errors = items::upgradeRune::Errors;
    answer.mutable_user_skills();
    Item* rune = find(itemId);
    const auto artikul = rune ? artikulOf(*rune) : nullptr;
    if (!artikul || !artikul->has_rune_rule_id()) {
        answer.set_error_code(artikul ? Errors::RULE_NOT_FOUND : Errors::NO_SUCH_ARTIFACT);
        return;
    }
    const auto next = runeLevel(*artikul, rune->level + 1);
    if (!next) {
        answer.set_error_code(Errors::RUNE_NOT_UPGRADABLE);
        return;
    }
    Ledger ledger(_server, _player);
    const int code = isCertain ? ledger.charge(next->ignore_chance_price()) : charge(ledger, next->price());
    answer.set_error_code(code);
    if (code != 0)
        return;
    answer.set_spell(artikul->spell_id());
    if (isCertain || platform::Random::below(100) < next->chance()) {
        answer.set_upgraded(true);
        ++rune->level;
        tellChanged(*rune);
    } else if (platform::Random::below(100) < BREAKING) {
        answer.set_broken(true);
        destroy(itemId);
    }
}

int Things::feed(int itemId) {
    Item* pet = find(itemId);
    const auto artikul = pet ? artikulOf(*pet) : nullptr;
    if (!artikul || pet->level < COLLECTED)
        return items::feedPet::Errors::LEVEL_TOO_LOW;
    Price price;
    Amounts::add(price, Resources::PET_FOOD, pet->hunger * artikul->satiety_refill_coeff());
    Ledger ledger(_server, _player);
    if (const int code = ledger.charge(price); code != 0)
        return code;
    pet->hunger = 0;
    tellChanged(*pet);
    return 0;
}

/// Something of it is left for the player.
int Things::destroy(int itemId) {
    const Item* thing = find(itemId);
    if (!thing)
        return items::unequipRune::Errors::NO_SUCH_ARTIFACT;
    const auto artikul = artikulOf(*thing);
    const auto level = runeLevel(*artikul, thing->level);
    const auto& rest = level ? level->breaking_reward_resources() : artikul->rune_breaking_resources();
    if (const auto worn = findWorn(itemId); worn != _player.wornItems.end()) {
        tellTakenOff(*worn);
        _player.wornItems.erase(worn);
    } else {
        _player.items.erase(findInBag(itemId));
        tellGone(itemId);
    }
    Ledger(_server, _player).give({Kind::RESOURCES, {rest.begin(), rest.end()}});
    return 0;
}

std::shared_ptr<const records::RuneLevel> Things::runeLevel(const records::ItemArtikul& artikul, int level) const {
    const auto& levels = _server.dictionary()->runeLevelsByRule.find(artikul.rune_rule_id());
    const auto found = std::ranges::find(levels, level, [](const auto& each) { return each->level(); });
    return found == levels.end() ? nullptr : *found;
}

Item* Things::find(int itemId) {
    if (const auto item = findInBag(itemId); item != _player.items.end())
        return &*item;
    const auto worn = findWorn(itemId);
    return worn == _player.wornItems.end() ? nullptr : &worn->item;
}

// --- What the client hears ---

/// Under its old number: the client may move it on before it has heard of this.
void Things::putInBag(const Item& item) {
    _player.items.push_back(item);
    tellNew(item, BAG);
}

void Things::tellChanged(const Item& item) {
    if (const auto worn = findWorn(item.id); worn != _player.wornItems.end()) {
        tellWorn(*worn);
        return;
    }
    const auto onBelt = std::ranges::find(_player.belt, item.id, [](const auto& each) { return each.second.id; });
    tellNew(item, onBelt == _player.belt.end() ? BAG : onBelt->first);
}

void Things::tellNew(const Item& item, int slotId) {
    items::NewArtifactEvent event;
    event.set_slot_id(slotId);
    *event.mutable_art_info() = artifactOf(*_server.dictionary(), item);
    tell(event);
}

void Things::tellGone(int itemId) {
    items::DelArtifactEvent event;
    event.set_artifact_id(itemId);
    tell(event);
}

void Things::tellWorn(const WornItem& worn) {
    items::RuneEquippedEvent event;
    event.set_cult_id(worn.cultId);
    event.set_slot_id(worn.slotId);
    *event.mutable_art_info() = artifactOf(*_server.dictionary(), worn.item);
    tell(event);
}

void Things::tellTakenOff(const WornItem& worn) {
    items::RuneUnequippedEvent event;
    event.set_cult_id(worn.cultId);
    event.set_artifact_id(worn.item.id);
    tell(event);
}

/// Copies of all cards, potions, runes and pets, and what it takes to use them.
void enrich(GameServer& server, Player& player) {
    constexpr int COPIES = 20;
    constexpr int PETS = 10;
    Ledger ledger(server, player);
    std::vector<int> resources;
    for (const int id :
        {Resources::COINS, Resources::DIAMONDS, Resources::SHATTERS, Resources::ONYX, Resources::PET_FOOD})
        Amounts::add(resources, id, id == Resources::COINS ? 100'000 : 5'000);
    ledger.give({Kind::RESOURCES, resources});
    for (const auto& artikul : server.dictionary()->itemArtikuls.all()) {
        const int type = artikul->type_id();
        if (type <= Types::ITEM_TYPE_ELIXIR)
            ledger.giveItem(artikul->artikul_id(), COPIES);
        else if (type == Types::ITEM_TYPE_RUNE)
            ledger.giveItem(artikul->artikul_id(), 2);
        else if (type == Types::ITEM_TYPE_PET && !player.findItem(artikul->artikul_id()))
            ledger.giveItem(artikul->artikul_id(), PETS);
    }
}

/// What a rune adds to its bearer for as long as a duel lasts.
void addLastingSkills(const proto::Dictionary& dictionary, const records::ItemArtikul& rune, int level,
    google::protobuf::RepeatedField<int32_t>& skills) {
    using Flags = records::modifyingEffect::Flags;
    for (int i = 0; i < level; ++i)
        Amounts::add(skills, rune.user_skills().mods());
    const auto spell = dictionary.spells.find(rune.spell_id());
    for (const int id : spell ? spell->mod_effects() : google::protobuf::RepeatedField<int32_t>()) {
        const auto effect = dictionary.modifyingEffects.find(id);
        if (effect && effect->flags() == Flags::FLAG_SELF_TARGET && effect->mechanics().empty() &&
            level <= effect->levels_size())
            Amounts::add(skills, effect->levels(level - 1).mod_effect_user_skills().mods());
    }
}

} // namespace

void tireThings(GameServer& server, Player& player, std::map<int, int> drunk) {
    Things things(server, player);
    for (auto& worn : player.wornItems) {
        const auto artikul = server.dictionary()->itemArtikuls.find(worn.item.artikulId);
        if (worn.cultId != player.cultId || !artikul || artikul->type_id() != Types::ITEM_TYPE_PET ||
            worn.item.hunger >= Amounts::at(artikul->art_skills(), ArtSkills::AS_MAX_SATIETY))
            continue;
        ++worn.item.hunger;
        things.tellChanged(worn.item);
    }
    for (auto& [slotId, potion] : player.belt) {
        int& left = drunk[potion.artikulId];
        const int taken = std::min(left, potion.count);
        left -= taken;
        potion.count -= taken;
        if (potion.count == 0)
            things.tellGone(potion.id);
        else if (taken > 0)
            things.tellChanged(potion);
    }
    std::erase_if(player.belt, [](const auto& place) { return place.second.count == 0; });
}

proto::common::ArtifactInfoFull artifactOf(const proto::Dictionary& dictionary, const Item& item) {
    proto::common::ArtifactInfoFull info;
    info.set_artifact_id(item.id);
    info.set_artikul_id(item.artikulId);
    info.set_level(item.level);
    if (const auto artikul = dictionary.itemArtikuls.find(item.artikulId)) {
        *info.mutable_art_skills() = artikul->art_skills();
        if (artikul->has_spell_id())
            info.add_spells(artikul->spell_id());
        if (artikul->type_id() == items::ItemTypes::ITEM_TYPE_RUNE)
            addLastingSkills(dictionary, *artikul, item.level, *info.mutable_user_absolute_modifiers());
    }
    Amounts::add(*info.mutable_art_skills(), ArtSkills::AS_CURR_DURAB, item.count);
    Amounts::add(*info.mutable_art_skills(), ArtSkills::AS_SATIETY, -item.hunger);
    return info;
}

void registerItems(GameServer& server) {
    server.on<items::getUserItemsInfo>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        Things(call).list(answer);
    });
    server.on<items::getConvertedPrice>([](Call& call, const auto& request, auto& answer) {
        *answer.mutable_converted_price() = Things(call).convert(request.price());
    });
    server.on<items::upgradeItem>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(Things(call).upgradeCard(request.artifact_id()));
    });
    server.on<items::equipElixirToBelt>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(Things(call).putOnBelt(request.artifact_id(), request.slot_id()));
    });
    server.on<items::unequipElixirFromBelt>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(Things(call).takeOffBelt(request.artifact_id()));
    });
    server.on<items::buyBeltSlot>(
        [](Call& call, const auto&, auto& answer) { answer.set_error_code(Things(call).openBeltSlot()); });
    server.on<items::equipRune>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(Things(call).putOn(request.artifact_id(), request.cult_id()));
    });
    server.on<items::unequipRune>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(Things(call).takeOff(request.artifact_id()));
    });
    server.on<items::upgradeRune>([](Call& call, const auto& request, auto& answer) {
        Things(call).upgradeRune(request.artifact_id(), request.ignore_chance(), answer);
    });
    server.on<items::feedPet>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(Things(call).feed(request.artifact_id()));
    });
    server.on<items::destroyRune>([](Call& call, const auto& request, auto& answer) {
        answer.set_error_code(Things(call).destroy(request.artifact_id()));
    });
    server.onOrder("rich", "now: all who play have plenty of everything", [&server](const std::string& wish) {
        for (auto& [id, player] : server.players())
            if (wish == "now")
                enrich(server, player);
    });
}

} // namespace sandbox::game
