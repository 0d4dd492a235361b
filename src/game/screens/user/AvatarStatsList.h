#pragma once

#include "game/screens/user/AvatarStatView.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <map>

namespace game::screens {

/// The numbers with which an avatar goes into a duel: the player's own, and what the avatar's runes add.
class AvatarStatsList : public toolkit::VerticalGroup {
public:
    void setSelectedCultId(int cultId);
    /// False: the numbers stay as they are, whatever happens, until it is true again.
    void setAutoUpdate(bool isUpdating);
    /// What is about to be added to a number; others than those that are shown are left out.
    void setDelta(int skillId, int delta);
    void clearDeltas();

protected:
    AvatarStatsList() : VerticalGroup(20, toolkit::HorizontalAlign::CENTER) {}
    void createChildren() override;
    void initInstance() override;

private:
    void update();

    int _selectedCultId = 0;
    std::map<int, std::shared_ptr<AvatarStatView>> _views; ///< By skill.
};

} // namespace game::screens
