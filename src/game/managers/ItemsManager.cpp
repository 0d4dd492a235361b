#include "game/managers/ItemsManager.h"

#include "corelib/Logger.h"
#include "game/data/ItemsConsts.h"
#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserProperties.h"
#include "proto/Amounts.h"
#include "proto/Codec.h"
#include "proto/common.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace game::managers {

using core::ResourcesData;
using data::ItemData;
using data::ItemsConsts;
using data::ItemsUtils;
using dictionary::DictionariesManager;
using Types = proto::items::ItemTypes;
namespace items = proto::items;

namespace {

constexpr int ITEMS = items::ModId::MODULE_ID;
constexpr int BAG = 0;
constexpr int ELSEWHERE = -1; ///< What the player wears himself: the list of all items does not say where.
constexpr int NO_AVATAR = 0;

bool isWaistSlot(int slotId) {
    return slotId >= ItemsConsts::SLOT_IDS_WAIST_FROM &&
           slotId < ItemsConsts::SLOT_IDS_WAIST_FROM + ItemsConsts::COUNT_WAIST_SLOTS;
}

/// Null, and a line in the log, for what the dictionary does not know.
ItemsManager::ItemPtr createItem(const proto::common::ArtifactInfoFull& info, int slotId = BAG) {
    const auto item = std::make_shared<ItemData>(std::make_shared<ItemData::Info>(info));
    item->currentSlotId = slotId;
    if (item->artikulDic())
        return item;
    corelib::Logger::logWarning("ItemsManager", "Unknown artikul " + std::to_string(info.artikul_id()));
    return nullptr;
}

/// But for the time that a chest still takes.
bool isEqual(const ItemData& one, const ItemData& other) {
    const auto textOf = [](const ItemData& item) {
        ItemData::Info info = *item.artifactInfo();
        info.clear_container_backtimer();
        return proto::Codec::toText(info);
    };
    return textOf(one) == textOf(other);
}

/// Calls with the avatar that wears it, the slot, and the item.
template <class Function>
void forEachItemIn(const items::getUserItemsInfo::Response& info, Function function) {
    for (const auto& place : info.belt())
        if (place.has_artifact())
            function(NO_AVATAR, place.slot_id(), place.artifact());
    for (const auto& each : info.equipped_runes())
        function(each.cult_id(), each.slot_id(), each.artifact());
    for (const auto& each : info.equipped_pets())
        function(each.cult_id(), each.slot_id(), each.artifact());
    for (const auto& each : info.backpack())
        function(NO_AVATAR, BAG, each);
    for (const auto& each : info.equipped())
        function(NO_AVATAR, ELSEWHERE, each);
}

const auto hasArtifactId = [](int artifactId) {
    return [artifactId](const ItemsManager::ItemPtr& item) { return item->artifactId() == artifactId; };
};

} // namespace

ItemsManager& ItemsManager::getInstance() {
    static const auto instance = platform::create<ItemsManager>();
    return *instance;
}

void ItemsManager::initInstance() {
    GameManager::initInstance();
    UserProperties::addPart({this, &ItemsManager::getPropertiesForLogging});
}

void ItemsManager::handleInit() {
    listen(dic(), DictionariesManager::PROCESSED, {this, &ItemsManager::updateDictionary});
    ServerRequester::ask<items::getUserItemsInfo>({this, &ItemsManager::handleUserItems});
}

void ItemsManager::refresh() {
    ServerRequester::ask<items::getUserItemsInfo>({this, &ItemsManager::handleLaterUserItems});
}

void ItemsManager::updateDictionary() {
    forEachItem([](int, int, const ItemPtr& item) { item->updateDic(); });
}

// --- What the server tells ---

void ItemsManager::handleUserItems(const items::getUserItemsInfo::Response& info) {
    for (auto& list : _lists)
        list.clear();
    _waistItemsBySlot.clear();
    _runesByCultId.clear();
    _petsByCultId.clear();
    _lastUnlockedWaistSlotId = 0;
    _quantities.reset();

    unlockBelt(info);
    forEachItemIn(info, [this](int cultId, int slotId, const ItemData::Info& artifact) {
        const auto item = createItem(artifact, cultId == NO_AVATAR ? slotId : BAG);
        if (!item)
            return;
        if (cultId != NO_AVATAR)
            wornAs(*item)[cultId].push_back({slotId, item});
        else if (isWaistSlot(slotId))
            _waistItemsBySlot[slotId] = item;
        else
            _lists[slotId == BAG ? kindOf(*item) : EQUIPPED].push_back(item);
    });
    for (auto& list : _lists)
        std::ranges::stable_sort(list, isBefore);
    _chestsIndicator->setChanges(!chests().empty());
    // Not earlier: what the server told before is in this answer.
    listenToServer(ITEMS, {this, &ItemsManager::handleServerEvent});
    completeInit();
}

/// What was told while nobody could hear it happens now. What has gone goes first: it may be elsewhere.
void ItemsManager::handleLaterUserItems(const items::getUserItemsInfo::Response& info) {
    std::set<std::tuple<int, int, int>> told;
    forEachItemIn(info, [&](int cultId, int slotId, const ItemData::Info& artifact) {
        told.emplace(cultId, slotId, artifact.artifact_id());
    });
    std::vector<std::pair<int, int>> gone;
    forEachItem([&](int cultId, int slotId, const ItemPtr& item) {
        if (!told.contains({cultId, slotId, item->artifactId()}))
            gone.emplace_back(cultId, item->artifactId());
    });
    for (const auto& [cultId, artifactId] : gone)
        if (cultId == NO_AVATAR)
            removeItem(artifactId);
        else
            handleRuneUnequipped(cultId, artifactId);

    forEachItemIn(info, [this](int cultId, int slotId, const ItemData::Info& artifact) {
        if (cultId != NO_AVATAR)
            handleRuneEquipped(cultId, slotId, artifact);
        else if (const auto item = createItem(artifact, slotId))
            addItem(item);
    });
    unlockBelt(info);
}

void ItemsManager::unlockBelt(const items::getUserItemsInfo::Response& info) {
    for (const auto& place : info.belt())
        if (place.is_unlocked())
            unlockBeltSlot(place.slot_id());
}

void ItemsManager::unlockBeltSlot(int slotId) {
    if (slotId <= _lastUnlockedWaistSlotId)
        return;
    _lastUnlockedWaistSlotId = slotId;
    raise(WAIST_SLOT_UNLOCKED);
}

void ItemsManager::handleServerEvent(int eventId, Message* event) {
    switch (eventId) {
    case items::EventIds::NEW_ARTIFACT: {
        const auto& added = dynamic_cast<const items::NewArtifactEvent&>(*event);
        if (const auto item = createItem(added.art_info(), added.slot_id()))
            addItem(item);
        setEnabledCurrentContainers(true);
        break;
    }
    case items::EventIds::DEL_ARTIFACT:
        removeItem(dynamic_cast<const items::DelArtifactEvent&>(*event).artifact_id());
        setEnabledCurrentContainers(true);
        break;
    case items::EventIds::RUNE_EQUIPPED: {
        const auto& equipped = dynamic_cast<const items::RuneEquippedEvent&>(*event);
        handleRuneEquipped(equipped.cult_id(), equipped.slot_id(), equipped.art_info());
        break;
    }
    case items::EventIds::RUNE_UNEQUIPPED: {
        const auto& unequipped = dynamic_cast<const items::RuneUnequippedEvent&>(*event);
        handleRuneUnequipped(unequipped.cult_id(), unequipped.artifact_id());
        break;
    }
    case items::EventIds::BELT_SLOT_UNLOCKED:
        unlockBeltSlot(dynamic_cast<const items::BeltSlotUnlockedEvent&>(*event).slot_id());
        break;
    default: // Those of the chests that open with time are not ours.
        break;
    }
}

ItemsManager::Kind ItemsManager::kindOf(const ItemData& item) {
    switch (item.typeId()) {
    case Types::ITEM_TYPE_ELIXIR:
        return ELIXIRS;
    case Types::ITEM_TYPE_CHEST:
        return CHESTS;
    case Types::ITEM_TYPE_RUNE:
        return RUNES;
    case Types::ITEM_TYPE_PET:
        return PETS;
    default:
        return EQUIPMENT;
    }
}

void ItemsManager::addItem(const ItemPtr& item) {
    const int slotId = item->currentSlotId;
    if (isWaistSlot(slotId)) {
        const auto former = getItemDataBySlot(slotId);
        if (former && isEqual(*former, *item))
            return; // Told twice.
        _quantities.reset();
        _waistItemsBySlot[slotId] = item;
        announceNewItem(item, former ? former->currentDurab() : 0);
        handleInventoryChanged();
        return;
    }
    const Kind kind = slotId == BAG ? kindOf(*item) : EQUIPPED;
    Items& list = _lists[kind];
    const auto former = std::ranges::find_if(list, hasArtifactId(item->artifactId()));
    if (former != list.end() && isEqual(**former, *item))
        return;
    _quantities.reset();
    const int previousQuantity = former == list.end() ? 0 : (*former)->currentDurab();
    if (former != list.end()) {
        *former = item; // It stays where the player looks at it, also when it is a better one now.
    } else {
        list.push_back(item);
        std::ranges::stable_sort(list, isBefore);
    }

    if (kind == ELIXIRS && previousQuantity == 0)
        _newElixirIndicator->setChanges(true);
    if (kind == CHESTS)
        _chestsIndicator->setChanges(true);
    announceNewItem(item, previousQuantity);
    handleInventoryChanged();
}

void ItemsManager::removeItem(int artifactId) {
    _quantities.reset();
    const auto isIt = hasArtifactId(artifactId);
    const auto onBelt = std::ranges::find_if(_waistItemsBySlot, [&](const auto& place) { return isIt(place.second); });
    if (onBelt != _waistItemsBySlot.end())
        _waistItemsBySlot.erase(onBelt);
    for (auto& list : _lists)
        if (const auto place = std::ranges::find_if(list, isIt); place != list.end())
            list.erase(place);
    _chestsIndicator->setChanges(!chests().empty());
    raise(ITEM_REMOVED, artifactId);
    handleInventoryChanged();
}

void ItemsManager::handleRuneEquipped(int cultId, int slotId, const proto::common::ArtifactInfoFull& info) {
    const auto item = createItem(info);
    if (!item)
        return;
    auto& worn = wornAs(*item)[cultId];
    const auto former =
        std::ranges::find_if(worn, [&](const auto& each) { return each.itemData->artifactId() == item->artifactId(); });
    if (former != worn.end() && former->slotId == slotId && isEqual(*former->itemData, *item))
        return;
    _quantities.reset();
    if (former != worn.end())
        *former = {slotId, item};
    else
        worn.push_back({slotId, item});
    raise(NEW_ITEM, NewItem{.itemData = item, .deltaQuantity = 1, .isWorn = true});
    raise(EQUIPPED_RUNES_AND_PETS_CHANGED);
    sendPetsProgress();
}

void ItemsManager::handleRuneUnequipped(int cultId, int artifactId) {
    _quantities.reset();
    for (auto* worn : {&_runesByCultId, &_petsByCultId}) {
        const auto ofCult = worn->find(cultId);
        if (ofCult != worn->end() && std::erase_if(ofCult->second,
                                         [&](const auto& each) { return each.itemData->artifactId() == artifactId; })) {
            raise(ITEM_REMOVED, artifactId);
            raise(EQUIPPED_RUNES_AND_PETS_CHANGED);
            sendPetsProgress();
        }
    }
}

void ItemsManager::announceNewItem(const ItemPtr& item, int previousQuantity) {
    const int delta = item->isStackable() ? item->currentDurab() - previousQuantity : 1;
    raise(NEW_ITEM, NewItem{.itemData = item, .deltaQuantity = delta});
}

void ItemsManager::handleInventoryChanged() {
    raise(INVENTORY_CHANGED);
    sendPetsProgress();
}

void ItemsManager::sendPetsProgress() const {
    UserProperties::send(getPropertiesForLogging());
}

// --- What others ask ---

/// The better first; of one kind the stronger.
bool ItemsManager::isBefore(const ItemPtr& item1, const ItemPtr& item2) {
    const auto rank = [](const ItemData& item) {
        return std::tuple(-item.qualityId(), item.artikulId(), -item.level());
    };
    return rank(*item1) < rank(*item2);
}

ItemsManager::ItemPtr ItemsManager::getEquipmentByArtikul(int artikulId) const {
    for (const auto* list : {&equipment(), &equipped()})
        for (const auto& item : *list)
            if (item->artikulId() == artikulId)
                return item;
    return nullptr;
}

ItemsManager::ItemPtr ItemsManager::getItemDataBySlot(int slotId) const {
    const auto found = _waistItemsBySlot.find(slotId);
    return found == _waistItemsBySlot.end() ? nullptr : found->second;
}

ItemsManager::Worn& ItemsManager::wornAs(const ItemData& item) {
    return item.typeId() == Types::ITEM_TYPE_PET ? _petsByCultId : _runesByCultId;
}

std::vector<EquippedRuneData> ItemsManager::wornBy(const Worn& worn, int cultId) {
    const auto found = worn.find(cultId);
    return found == worn.end() ? std::vector<EquippedRuneData>() : found->second;
}

/// Calls with the avatar that wears it, the slot, and the item.
template <class Function>
void ItemsManager::forEachItem(Function function) const {
    for (const auto& [slotId, item] : _waistItemsBySlot)
        function(NO_AVATAR, slotId, item);
    for (const auto* worn : {&_runesByCultId, &_petsByCultId})
        for (const auto& [cultId, list] : *worn)
            for (const auto& each : list)
                function(cultId, each.slotId, each.itemData);
    for (const auto& list : _lists)
        for (const auto& item : list)
            function(NO_AVATAR, &list == &equipped() ? ELSEWHERE : BAG, item);
}

const ItemsManager::Quantities& ItemsManager::quantities() const {
    if (!_quantities) {
        const auto counted = std::make_shared<Quantities>();
        forEachItem([&](int, int, const ItemPtr& item) {
            counted->byArtikulId[item->artikulId()] += std::abs(item->currentDurab());
            ++counted->byTypeId[item->typeId()];
        });
        _quantities = counted;
    }
    return *_quantities;
}

int ItemsManager::getGrossItemsQuantityByArtikulId(int artikulId) const {
    const auto& byArtikulId = quantities().byArtikulId;
    const auto found = byArtikulId.find(artikulId);
    return found == byArtikulId.end() ? 0 : found->second;
}

int ItemsManager::getGrossItemsQuantityByTypeId(int typeId) const {
    const auto& byTypeId = quantities().byTypeId;
    const auto found = byTypeId.find(typeId);
    return found == byTypeId.end() ? 0 : found->second;
}

std::map<int, int> ItemsManager::getAllItemsQuantities() const {
    std::map<int, int> all;
    for (const auto& list : _lists)
        for (const auto& item : list)
            all[item->artikulId()] += item->currentDurab();
    return all;
}

bool ItemsManager::canBeUpgraded(const ItemData& item) const {
    const auto* next = ItemsUtils::getNextLevel(item);
    return next && getGrossItemsQuantityByArtikulId(item.artikulId()) >= next->requirement_count();
}

bool ItemsManager::areCopiesWanted(const ItemData& item) const {
    int copies = getGrossItemsQuantityByArtikulId(item.artikulId());
    for (int level = item.level() + 1; const auto* next = ItemsUtils::findLevel(item, level); ++level)
        if ((copies -= next->requirement_count() - 1) < 1)
            return true;
    return false;
}

bool ItemsManager::isMaxLevel(const ItemData& item) const {
    return !ItemsUtils::getNextLevel(item);
}

ResourcesData ItemsManager::getUpgradePrice(const ItemData& item) const {
    const auto* next = ItemsUtils::getNextLevel(item);
    return next ? ResourcesData(next->upgrading_price()) : ResourcesData();
}

ResourcesData ItemsManager::unlockNextWaistSlotPrice() const {
    return ResourcesData(proto::Amounts::parse(dic().getParameterString("items.belt_slot_unlock_price")));
}

void ItemsManager::unlockNextWaistSlot() {
    buyBeltSlot(whileAlive([this, number = _lastUnlockedWaistSlotId + 2 - ItemsConsts::SLOT_IDS_WAIST_FROM] {
        corelib::Properties properties{{"slot_id", number}};
        unlockNextWaistSlotPrice().addToLogProperties(properties, "spent");
        log("belt slot bought", properties);
    }));
}

std::optional<data::SelectedRuneData> ItemsManager::getAnyRune() const {
    if (!runes().empty())
        return data::SelectedRuneData{runes().front()};
    for (const auto& [cultId, worn] : _runesByCultId)
        if (!worn.empty())
            return data::SelectedRuneData{worn.front().itemData, cultId};
    return std::nullopt;
}

std::optional<data::SelectedRuneData> ItemsManager::getAnyPet(int cultId) const {
    for (const auto& pet : pets())
        if (ItemsUtils::isPetCollected(*pet) && ItemsUtils::hasPlaceFor(cultId, *pet))
            return data::SelectedRuneData{pet};
    return getAnyPet();
}

std::optional<data::SelectedRuneData> ItemsManager::getAnyPet() const {
    for (const int cultId : dic().cultIdsWithAvatars()) {
        if (const auto worn = getEquippedPets(cultId); !worn.empty())
            return data::SelectedRuneData{worn.front().itemData, cultId};
        for (const auto& pet : pets())
            if (ItemsUtils::hasPlaceFor(cultId, *pet))
                return data::SelectedRuneData{pet};
    }
    return std::nullopt;
}

corelib::Properties ItemsManager::getPropertiesForLogging() const {
    corelib::Properties properties;
    const auto add = [&properties](const ItemData& pet) {
        const auto* whole = ItemsUtils::findLevel(pet, ItemsUtils::PET_LEVEL_COLLECTED);
        properties.set("pet_progress_" + std::to_string(pet.artikulId()),
            ItemsUtils::isPetCollected(pet) && whole ? whole->requirement_count() : pet.currentDurab());
    };
    for (const auto& pet : pets())
        add(*pet);
    for (const auto& [cultId, worn] : _petsByCultId)
        for (const auto& each : worn)
            add(*each.itemData);
    return properties;
}

} // namespace game::managers
