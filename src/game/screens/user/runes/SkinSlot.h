#pragma once

#include "game/screens/user/runes/SquareSlotFace.h"
#include "game/screens/user/runes/WornSlot.h"

namespace proto::main::dictionaryData {
class Avatar;
}

namespace game::screens {

/// A look of an avatar; one that is still closed has lost its colours.
class SkinSlot : public WornSlot {
public:
    using AvatarPtr = std::shared_ptr<const proto::main::dictionaryData::Avatar>;

    const AvatarPtr& avatar() const { return _avatar; }
    /// Null: there are no more looks. What the player has of them is read anew each time.
    void setAvatar(const AvatarPtr& avatar);
    int thingId() const override;
    void setSelected(bool isSelected) override { _face->setSelected(isSelected); }

protected:
    SkinSlot() = default;
    void createChildren() override;

private:
    AvatarPtr _avatar;
    std::shared_ptr<SquareSlotFace> _face;
};

} // namespace game::screens
