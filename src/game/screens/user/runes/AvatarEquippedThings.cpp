#include "game/screens/user/runes/AvatarEquippedThings.h"

#include "game/data/ItemsUtils.h"
#include "game/managers/ItemsManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/user/runes/PetSlot.h"
#include "game/screens/user/runes/RuneSlot.h"
#include "game/ui/windows/RuneTextInfoWindow.h"

namespace game::screens {

using data::SelectedRuneData;
using managers::ItemsManager;
using navigation::ScreenManager;
using ui::RuneTextInfoWindow;

void AvatarEquippedThings::initInstance() {
    VerticalGroup::initInstance();
    setRenderByLayersEnabled(!_isForPets);
    auto& items = ItemsManager::getInstance();
    items.addEventListener(ItemsManager::EQUIPPED_RUNES_AND_PETS_CHANGED, {this, &AvatarEquippedThings::update});
    items.addEventListener(ItemsManager::CONTAINERS_ENABLED_CHANGED, {this, &AvatarEquippedThings::updateTouchable});
    addEventListener(WornSlot::TRIGGERED, {this, &AvatarEquippedThings::handleTriggered});
    updateTouchable();
}

std::shared_ptr<WornItemSlot> AvatarEquippedThings::createSlot() const {
    if (_isForPets)
        return platform::create<PetSlot>("pet.icon_empty", PetSlot::SMALL);
    return platform::create<RuneSlot>();
}

void AvatarEquippedThings::setSelectedCultId(int cultId) {
    _cultId = cultId;
    update();
}

void AvatarEquippedThings::update() {
    const auto& items = ItemsManager::getInstance();
    const auto worn = _isForPets ? items.getEquippedPets(_cultId) : items.getEquippedRunes(_cultId);
    addOrRemoveItems([this] { return createSlot(); }, data::ItemsUtils::countPlaces(_cultId, _isForPets));
    for (size_t i = 0; i < children().size(); ++i)
        dynamic_cast<WornItemSlot&>(*children()[i]).setItemData(i < worn.size() ? worn[i].itemData : nullptr);
}

void AvatarEquippedThings::updateTouchable() {
    setTouchable(ItemsManager::getInstance().containersEnabled());
}

/// From a free place the player comes to what he could put there.
void AvatarEquippedThings::handleTriggered(platform::Event& event) {
    event.stopPropagation();
    const auto& items = ItemsManager::getInstance();
    const auto& tapped = dynamic_cast<const WornItemSlot&>(*event.target()).itemData();
    const auto selected = tapped       ? SelectedRuneData{tapped, _cultId}
                          : _isForPets ? items.getAnyPet(_cultId)
                                       : items.getAnyRune();
    if (!selected)
        platform::create<RuneTextInfoWindow>(_isForPets ? RuneTextInfoWindow::NO_PETS : RuneTextInfoWindow::NO_RUNES)
            ->open();
    else if (_isForPets)
        ScreenManager::getInstance().openScreenByName(
            ScreenNames::PETS, std::make_shared<navigation::PetsScreenParams>(*selected, _cultId));
    else
        ScreenManager::getInstance().openScreenByName(
            ScreenNames::RUNES, std::make_shared<navigation::RunesScreenParams>(*selected));
}

} // namespace game::screens
