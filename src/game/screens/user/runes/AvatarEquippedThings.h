#pragma once

#include "game/screens/user/runes/WornSlot.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// What the shown avatar wears, in a column beside it, with its free places. A tap leads to the screen where that is
/// changed.
class AvatarEquippedThings : public toolkit::VerticalGroup {
public:
    void setSelectedCultId(int cultId);

protected:
    enum class Kind { RUNES, PETS };
    AvatarEquippedThings(Kind kind, double gap)
        : VerticalGroup(gap, toolkit::HorizontalAlign::CENTER), _isForPets(kind == Kind::PETS) {}
    void initInstance() override;

private:
    std::shared_ptr<WornItemSlot> createSlot() const;
    void update();
    void updateTouchable();
    void handleTriggered(platform::Event& event);

    bool _isForPets;
    int _cultId = 0;
};

class AvatarEquippedRunes : public AvatarEquippedThings {
protected:
    AvatarEquippedRunes() : AvatarEquippedThings(Kind::RUNES, 12) {}
};

class AvatarEquippedPets : public AvatarEquippedThings {
protected:
    AvatarEquippedPets() : AvatarEquippedThings(Kind::PETS, 8) {}
};

} // namespace game::screens
