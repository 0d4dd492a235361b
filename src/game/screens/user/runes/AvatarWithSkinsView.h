#pragma once

#include "game/screens/user/runes/AvatarRow.h"

namespace game::screens {

/// An avatar and its looks.
class AvatarWithSkinsView : public AvatarWithFiveSlots {
public:
    /// Bubbles, with the look's record.
    static constexpr std::string_view SKIN_SELECTED_EVENT = "skinSelected";

    void updateSlots() override;

protected:
    using AvatarWithFiveSlots::AvatarWithFiveSlots;
    std::shared_ptr<WornSlot> createSlot() const override;
    void handleSlotTriggered(WornSlot& slot) override;
};

} // namespace game::screens
