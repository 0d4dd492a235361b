#include "game/screens/user/runes/PetsScreen.h"

#include "game/data/ItemsUtils.h"
#include "game/managers/ItemsManager.h"
#include "game/screens/user/runes/AvatarWithPetsView.h"

namespace game::screens {

using data::SelectedRuneData;
using managers::ItemsManager;
using ui::SmallGreenTextButton;

PetsScreen::PetsScreen() {
    header.titleKey = "screen.pets.title";
    header.counterTypes = {ui::HeaderCounterTypes::PET_FOOD};
}

void PetsScreen::createChildren() {
    WearScreen::createChildren();
    _info = stage->add<PetInfoView>();
    _equipButton = stage->add<SmallGreenTextButton>();
    _equipButton->place(toolkit::Anchor::BOTTOM);
    _equipButton->addEventListener(SmallGreenTextButton::TRIGGERED, {this, &PetsScreen::move});

    _avatars = side->add<PetsAvatarsList>();
    _avatars->addEventListener(AvatarWithPetsView::PET_SELECTED_EVENT, {this, &PetsScreen::handlePetSelected});

    _panel = foot->add<PetsBottomPanel>();
}

void PetsScreen::initInstance() {
    WearScreen::initInstance();
    auto& items = ItemsManager::getInstance();
    items.addEventListener(ItemsManager::NEW_ITEM, {this, &PetsScreen::handleNewItem});
    items.addEventListener(ItemsManager::ITEM_REMOVED, {this, &PetsScreen::handleItemRemoved});
}

void PetsScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    WearScreen::applyParams(params);
    const auto given = std::dynamic_pointer_cast<const navigation::PetsScreenParams>(params);
    if (!given && _pet.itemData)
        return;
    const auto pet = given ? given->selectedPetData : ItemsManager::getInstance().getAnyPet();
    if (!pet) {
        closeSoon();
        return;
    }
    if (given)
        _avatars->setSelectedCultId(given->cultId);
    select(*pet);
    _avatars->scrollToCult(pet->isEquipped() ? pet->cultId : _avatars->selectedCultId());
}

/// The avatar beside which it was tapped is the one that would take it along.
void PetsScreen::handlePetSelected(platform::Event& event) {
    event.stopPropagation();
    _avatars->setSelectedCultId(dynamic_cast<const AvatarRow&>(*event.target()).cultId());
    select(*event.data<SelectedRuneData>());
}

void PetsScreen::select(const SelectedRuneData& pet) {
    _pet = pet;
    updateEquipButton();
    _avatars->setSelectedThingId(pet.itemData->artifactId());
    _info->setItemData(*pet.itemData);
    _panel->setItemData(pet.itemData);
}

void PetsScreen::updateEquipButton() {
    _equipButton->setVisible(data::ItemsUtils::isPetCollected(*_pet.itemData));
    _equipButton->setTextKey(_pet.isEquipped() ? "pets.unequip" : "pets.equip");
}

/// It goes along with the avatar that shines. The answer and the events that it has changed its place come in either
/// order, and perhaps a broken line apart: before both are here, the button and the list don't say how things stand.
void PetsScreen::move() {
    waiting.begin({this, &PetsScreen::endMove});
    _isAnswered = _hasLeft = false;
    _avatars->setAutoUpdate(false);
    auto& items = ItemsManager::getInstance();
    if (_pet.isEquipped())
        items.unequipRune(_pet.itemData, {this, [this] { completeMove(0); }}, {this, &PetsScreen::endMove});
    else
        items.equipRune(_pet.itemData, _avatars->selectedCultId(),
            {this, [this, cultId = _avatars->selectedCultId()] { completeMove(cultId); }},
            {this, &PetsScreen::endMove});
}

void PetsScreen::completeMove(int cultId) {
    _pet.cultId = cultId;
    updateEquipButton();
    _isAnswered = true;
    if (_hasLeft)
        endMove();
}

void PetsScreen::endMove() {
    waiting.end();
    _avatars->setAutoUpdate(true);
}

void PetsScreen::handleNewItem(platform::Event& event) {
    const auto& item = event.data<ItemsManager::NewItem>()->itemData;
    if (!_pet.itemData || item->artifactId() != _pet.itemData->artifactId())
        return;
    _pet.itemData = item;
    _info->setItemData(*item);
    updateEquipButton();
}

void PetsScreen::handleItemRemoved(platform::Event& event) {
    if (!_pet.itemData || *event.data<int>() != _pet.itemData->artifactId())
        return;
    if (waiting) {
        _hasLeft = true;
        if (_isAnswered)
            endMove();
        return;
    }
    if (const auto pet = ItemsManager::getInstance().getAnyPet())
        select(*pet);
    else
        close();
}

} // namespace game::screens
