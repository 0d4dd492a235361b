#pragma once

#include "game/screens/user/SmallAvatarButton.h"
#include "game/screens/user/runes/AvatarRow.h"

namespace game::screens {

/// An avatar and the runes that it wears.
class AvatarWithRunesView : public AvatarRow {
public:
    /// Both bubble: a rune was tapped (`SelectedRuneData`), or the avatar while it is a button (its cult).
    static constexpr std::string_view RUNE_SELECTED_EVENT = "runeSelected";
    static constexpr std::string_view AVATAR_SELECTED_EVENT = "avatarSelected";

    void setSelected(bool isSelected) override;
    /// All of it can be tapped, instead of its runes.
    void setButton(bool isButton) { _rowButton->setTouchable(isButton); }
    void updateSlots() override;

protected:
    using AvatarRow::AvatarRow;
    void createChildren() override;
    void initInstance() override;
    void handleSlotTriggered(WornSlot& slot) override;

private:
    std::shared_ptr<SmallAvatarButton> _avatarButton;
    std::shared_ptr<toolkit::ButtonComponent> _rowButton;
};

} // namespace game::screens
