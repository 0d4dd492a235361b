/*
 * Shows the first five skins that the dictionary has for a cult and reports a tapped one with its
 * record. Each slot holds its skin itself, so the tap needs no list beside the slots.
 */
#include "game/screens/user/runes/AvatarWithSkinsView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/screens/user/runes/SkinSlot.h"

namespace game::screens {

std::shared_ptr<WornSlot> AvatarWithSkinsView::createSlot() const {
    return platform::create<SkinSlot>();
}

void AvatarWithSkinsView::updateSlots() {
    const auto& skins = dic().getAllSkins(cultId());
    // Slots past the last skin get null, which clears what they showed before.
    for (int i = 0; i < SLOTS_TO_SHOW; ++i)
        slotAt<SkinSlot>(i).setAvatar(size_t(i) < skins.size() ? skins[size_t(i)] : nullptr);
}

void AvatarWithSkinsView::handleSlotTriggered(WornSlot& slot) {
    dispatchEventWith(SKIN_SELECTED_EVENT, true, dynamic_cast<SkinSlot&>(slot).avatar());
}

} // namespace game::screens
