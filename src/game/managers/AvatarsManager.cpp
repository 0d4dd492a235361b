#include "game/managers/AvatarsManager.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserManager.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/items.pb.h"

#include <algorithm>

namespace game::managers {

using dictionary::DictionariesManager;

namespace {

/// Null for a cult without cards.
std::shared_ptr<const proto::main::dictionaryData::ArtikulGroup> cardsOf(int cultId) {
    const auto cult = dic().getCult(cultId);
    return cult && cult->has_artikul_group_id() ? dic().getArtikulGroup(cult->artikul_group_id()) : nullptr;
}

} // namespace

AvatarsManager& AvatarsManager::getInstance() {
    static const auto instance = platform::create<AvatarsManager>();
    return *instance;
}

void AvatarsManager::handleInit() {
    listen(dic(), DictionariesManager::PROCESSED, {this, &AvatarsManager::update});
    listen(ItemsManager::getInstance(), ItemsManager::INVENTORY_CHANGED, {this, &AvatarsManager::update});
    update();
    completeInit();
}

void AvatarsManager::update() {
    const auto& items = ItemsManager::getInstance();
    _cultIdsWithAvatars = dic().cultIdsWithAvatars();
    _states.clear();
    for (const int cultId : _cultIdsWithAvatars) {
        State& state = _states[cultId];
        const auto cards = cardsOf(cultId);
        for (const int artikulId : cards ? cards->artikul_ids() : google::protobuf::RepeatedField<int32_t>())
            if (const auto card = items.getEquipmentByArtikul(artikulId)) {
                ++state.collectedItems;
                state.canBeUpgraded |= items.canBeUpgraded(*card);
                state.areCardsWanted |= items.areCopiesWanted(*card);
            } else {
                state.areCardsWanted = true;
            }
        state.canBeEquipped = cards && state.collectedItems == cards->artikul_ids_size();
    }
    _upgradesAvailableIndicator->setChanges(
        std::ranges::any_of(_states, [](const auto& entry) { return entry.second.canBeUpgraded; }));
    raise(AVATARS_DATA_CHANGED);
}

AvatarsManager::State AvatarsManager::stateOf(int cultId) const {
    const auto found = _states.find(cultId);
    return found == _states.end() ? State() : found->second;
}

bool AvatarsManager::areCardsWanted() const {
    return std::ranges::any_of(_states, [](const auto& entry) { return entry.second.areCardsWanted; });
}

bool AvatarsManager::mayMeetOthers(int cultId) const {
    const auto cult = dic().getCult(cultId);
    return UserManager::getInstance().isTutorialCompleted() &&
           (!cult || TriggersManager::getInstance().checkRestrictions(cult->pvp_restrictions()));
}

int AvatarsManager::getTotalCultItems(int cultId) const {
    const auto cards = cardsOf(cultId);
    return cards ? cards->artikul_ids_size() : 0;
}

int AvatarsManager::findCultIdByArtikulId(int artikulId) const {
    for (const int cultId : _cultIdsWithAvatars)
        if (const auto cards = cardsOf(cultId); cards && std::ranges::count(cards->artikul_ids(), artikulId) > 0)
            return cultId;
    return NO_CULT;
}

void AvatarsManager::equipAvatar(int cultId, int gender, Handler succeeded, Handler failed) {
    const auto cards = cardsOf(cultId);
    if (!cards || std::ranges::any_of(cards->artikul_ids(), [](int artikulId) {
            return ItemsManager::getInstance().getGrossItemsQuantityByArtikulId(artikulId) == 0;
        })) {
        failed();
        return;
    }
    UserManager::getInstance().requestChangeUserInfo(
        {.nick = {}, .cultId = cultId, .gender = gender}, succeeded, failed);
}

} // namespace game::managers
