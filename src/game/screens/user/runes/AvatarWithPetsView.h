#pragma once

#include "game/data/SelectedRuneData.h"
#include "game/screens/user/runes/AvatarRow.h"

#include <vector>

namespace game::screens {

/// An avatar, the pets that go along with it, and those that could.
class AvatarWithPetsView : public AvatarWithFiveSlots {
public:
    /// Bubbles, with the pet's `SelectedRuneData`.
    static constexpr std::string_view PET_SELECTED_EVENT = "petSelected";

    void updateSlots() override;

protected:
    using AvatarWithFiveSlots::AvatarWithFiveSlots;
    std::shared_ptr<WornSlot> createSlot() const override;
    void handleSlotTriggered(WornSlot& slot) override;

private:
    std::vector<data::SelectedRuneData> _pets; ///< By slot.
};

} // namespace game::screens
