#include "game/screens/user/AvatarSpellsList.h"

#include "game/managers/ItemsManager.h"
#include "game/screens/user/AvatarSpellView.h"

namespace game::screens {

using managers::ItemsManager;

void AvatarSpellsList::initInstance() {
    VerticalGroup::initInstance();
    ItemsManager::getInstance().addEventListener(ItemsManager::INVENTORY_CHANGED, {this, &AvatarSpellsList::update});
}

void AvatarSpellsList::setSelectedCultId(int cultId) {
    _cultId = cultId;
    update();
}

void AvatarSpellsList::update() {
    if (_cultId != 0)
        showRecords<AvatarSpellView>(
            data::SpellsUtils::getUpgradableAvatarSpellsData(_cultId), &AvatarSpellView::setSpellData);
}

} // namespace game::screens
