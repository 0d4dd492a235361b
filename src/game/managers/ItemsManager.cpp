#include "game/managers/ItemsManager.h"

#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/common.pb.h"
#include "proto/dictionary_records.pb.h"
#include "proto/items.pb.h"

#include <algorithm>

namespace game::managers {

using core::Core;
using data::ItemData;
using proto::items::EventIds;

namespace {

constexpr int MODULE = proto::items::ModId::MODULE_ID;
constexpr int PET_TYPE = 14;

EquippedRuneData equipped(int slotId, const proto::common::ArtifactInfoFull& info) {
    return {slotId, std::make_shared<ItemData>(std::make_shared<ItemData::Info>(info))};
}

} // namespace

ItemsManager& ItemsManager::getInstance() {
    static const auto instance = platform::create<ItemsManager>();
    return *instance;
}

void ItemsManager::handleInit() {
    Core::connection().addModuleEventHandler(MODULE, EventIds::RUNE_EQUIPPED,
                                             {this, &ItemsManager::handleRuneEquipped});
    Core::connection().addModuleEventHandler(MODULE, EventIds::RUNE_UNEQUIPPED,
                                             {this, &ItemsManager::handleRuneUnequipped});
    ServerRequester::sendRequest<proto::items::getUserItemsInfo::Response>(
        MODULE, proto::items::CommandIds::GET_USER_ITEMS_INFO, {this, &ItemsManager::handleUserItems});
}

void ItemsManager::handleDeinit() {
    Core::connection().removeModuleEventHandler(MODULE, EventIds::RUNE_EQUIPPED,
                                                {this, &ItemsManager::handleRuneEquipped});
    Core::connection().removeModuleEventHandler(MODULE, EventIds::RUNE_UNEQUIPPED,
                                                {this, &ItemsManager::handleRuneUnequipped});
}

void ItemsManager::handleUserItems(const proto::items::getUserItemsInfo::Response& answer) {
    _equippedRunesByCultId.clear();
    _equippedPetsByCultId.clear();
    for (const auto& rune : answer.equipped_runes())
        _equippedRunesByCultId[rune.cult_id()].push_back(equipped(rune.slot_id(), rune.artifact()));
    for (const auto& pet : answer.equipped_pets())
        _equippedPetsByCultId[pet.cult_id()].push_back(equipped(pet.slot_id(), pet.artifact()));
    completeInit();
}

void ItemsManager::handleRuneEquipped(Message* message) {
    const auto* event = dynamic_cast<const proto::items::RuneEquippedEvent*>(message);
    const auto artikul = event ? dic().getItemArtikul(event->art_info().artikul_id()) : nullptr;
    if (!artikul)
        return;
    auto& worn = (artikul->type_id() == PET_TYPE ? _equippedPetsByCultId : _equippedRunesByCultId)[event->cult_id()];
    const auto rune = equipped(event->slot_id(), event->art_info());
    const auto known = std::ranges::find(worn, event->art_info().artifact_id(),
                                         [](const EquippedRuneData& each) { return each.itemData->artifactId(); });
    if (known == worn.end())
        worn.push_back(rune);
    else
        *known = rune;
    raise(EQUIPPED_RUNES_AND_PETS_CHANGED);
}

void ItemsManager::handleRuneUnequipped(Message* message) {
    const auto* event = dynamic_cast<const proto::items::RuneUnequippedEvent*>(message);
    if (!event)
        return;
    size_t removed = 0;
    for (auto* all : {&_equippedRunesByCultId, &_equippedPetsByCultId})
        removed += std::erase_if((*all)[event->cult_id()], [&](const EquippedRuneData& each) {
            return each.itemData->artifactId() == event->artifact_id();
        });
    if (removed > 0)
        raise(EQUIPPED_RUNES_AND_PETS_CHANGED);
}

ItemsManager::EquippedRunes ItemsManager::find(const ByCultId& all, int cultId) {
    const auto found = all.find(cultId);
    return found == all.end() ? EquippedRunes() : found->second;
}

} // namespace game::managers
