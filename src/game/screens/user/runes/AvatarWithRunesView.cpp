/*
 * Lays out an avatar's picture beside the runes it wears, with a button over the whole row. The
 * row works in one of two ways: either single runes are tapped, or setButton() turns the upper
 * button on and the avatar is chosen as a whole. Both taps leave as bubbling events that carry the
 * cult id. The number of slots is not fixed but follows the avatar's places at each updateSlots().
 */
#include "game/screens/user/runes/AvatarWithRunesView.h"

#include "game/data/ItemsUtils.h"
#include "game/data/SelectedRuneData.h"
#include "game/managers/ItemsManager.h"
#include "game/screens/user/runes/RuneSlot.h"

namespace game::screens {

using toolkit::ButtonComponent;
using toolkit::HorizontalGroup;
using toolkit::VerticalAlign;

namespace {

constexpr double WIDTH = 740, HEIGHT = 160;

} // namespace

void AvatarWithRunesView::createChildren() {
    AvatarRow::createChildren();
    const auto row = add<HorizontalGroup>(0, VerticalAlign::CENTER);
    row->fill();
    _avatarButton = row->add<SmallAvatarButton>(cultId());
    // Here it is only a picture that shows the selection.
    _avatarButton->setTouchable(false);
    const auto rest = row->add<SimpleGroup>();
    rest->fill();
    rest->addChild(slots);
    slots->center();

    // Added last, it lies above the slots and takes their taps once it is touchable. Until then
    // they pass to the runes.
    _rowButton = add<ButtonComponent>();
    _rowButton->setSize(WIDTH, HEIGHT);
    _rowButton->setTouchable(false);
    _rowButton->addEventListener(ButtonComponent::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        dispatchEventWith(AVATAR_SELECTED_EVENT, true, cultId());
    }));
}

void AvatarWithRunesView::initInstance() {
    AvatarRow::initInstance();
    setSize(WIDTH, HEIGHT);
}

void AvatarWithRunesView::setSelected(bool isSelected) {
    AvatarRow::setSelected(isSelected);
    _avatarButton->setSelected(isSelected);
}

void AvatarWithRunesView::updateSlots() {
    const auto worn = managers::ItemsManager::getInstance().getEquippedRunes(cultId());
    // With four places and two runes, slots 0 and 1 are filled, while 2 and 3 get null and can't
    // be tapped. Runes beyond the number of places are not shown.
    slots->addOrRemoveItems(
        [] { return platform::create<RuneSlot>(); }, data::ItemsUtils::countPlaces(cultId(), false));
    for (int i = 0; i < slots->childCount(); ++i) {
        auto& slot = slotAt<RuneSlot>(i);
        slot.setItemData(size_t(i) < worn.size() ? worn[size_t(i)].itemData : nullptr);
        slot.setTouchable(slot.itemData() != nullptr);
    }
}

void AvatarWithRunesView::handleSlotTriggered(WornSlot& slot) {
    // The rune comes from the slot itself, so no list has to be kept in step with the slots.
    dispatchEventWith(
        RUNE_SELECTED_EVENT, true, data::SelectedRuneData{dynamic_cast<RuneSlot&>(slot).itemData(), cultId()});
}

} // namespace game::screens
