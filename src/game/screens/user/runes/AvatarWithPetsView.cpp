/*
 * Fills five slots with the pets an avatar has and those it has a place for. updateSlots() gathers
 * both in _pets, sorts them and shows the first five. Slot i stands for _pets[i], and a tap relies
 * on that to find the pet again, so the list and the slots have to change together.
 */
#include "game/screens/user/runes/AvatarWithPetsView.h"

#include "game/data/ItemsUtils.h"
#include "game/managers/ItemsManager.h"
#include "game/screens/user/runes/PetSlot.h"

#include <algorithm>

namespace game::screens {

using data::SelectedRuneData;
using managers::ItemsManager;

std::shared_ptr<WornSlot> AvatarWithPetsView::createSlot() const {
    return platform::create<PetSlot>("pet.icon_not_found");
}

void AvatarWithPetsView::updateSlots() {
    const auto& items = ItemsManager::getInstance();
    _pets.clear();
    // Worn pets carry the cult id, the others below go without one.
    for (const auto& worn : items.getEquippedPets(cultId()))
        _pets.push_back({worn.itemData, cultId()});
    for (const auto& pet : items.pets())
        if (data::ItemsUtils::hasPlaceFor(cultId(), *pet))
            _pets.push_back({pet});
    // Being stable, the sort leaves a worn pet before another that ranks the same.
    std::ranges::stable_sort(_pets, ItemsManager::isBefore, &SelectedRuneData::itemData);

    // With two pets, slots 2 to 4 get null and can't be tapped; with seven, the last two stay in
    // _pets unseen.
    for (int i = 0; i < SLOTS_TO_SHOW; ++i) {
        const SelectedRuneData pet = size_t(i) < _pets.size() ? _pets[size_t(i)] : SelectedRuneData();
        auto& slot = slotAt<PetSlot>(i);
        slot.setItemData(pet.itemData);
        slot.setTouchable(pet.itemData != nullptr);
        slot.setEquipped(pet.isEquipped());
    }
}

void AvatarWithPetsView::handleSlotTriggered(WornSlot& slot) {
    // Empty slots are not touchable, so the index lies within _pets.
    dispatchEventWith(PET_SELECTED_EVENT, true, _pets.at(size_t(slots->childIndex(slot))));
}

} // namespace game::screens
