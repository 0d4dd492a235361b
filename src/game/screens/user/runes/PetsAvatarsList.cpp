/*
 * Lists the avatars that have a place for a pet and refills their rows whenever the worn pets or
 * the inventory change. This following can be switched off and on again while the list is shown.
 */
#include "game/screens/user/runes/PetsAvatarsList.h"

#include "game/data/ItemsUtils.h"
#include "game/managers/ItemsManager.h"
#include "game/screens/user/runes/AvatarWithPetsView.h"

namespace game::screens {

using managers::ItemsManager;

void PetsAvatarsList::initInstance() {
    AvatarsList::initInstance();
    setAutoUpdate(true);
}

std::shared_ptr<AvatarRow> PetsAvatarsList::createRow(int cultId) const {
    // The flag asks for places for pets; null leaves the avatar out of the list.
    return data::ItemsUtils::countPlaces(cultId, true) > 0 ? platform::create<AvatarWithPetsView>(cultId) : nullptr;
}

void PetsAvatarsList::setAutoUpdate(bool isFollowing) {
    auto& items = ItemsManager::getInstance();
    for (const auto type : {ItemsManager::EQUIPPED_RUNES_AND_PETS_CHANGED, ItemsManager::INVENTORY_CHANGED})
        if (isFollowing)
            items.addEventListener(type, {this, &PetsAvatarsList::updateRows});
        else
            items.removeEventListener(type, {this, &PetsAvatarsList::updateRows});
    // Catches up at once with what changed while nobody listened.
    if (isFollowing)
        updateRows();
}

} // namespace game::screens
