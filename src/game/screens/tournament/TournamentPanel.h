#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// The plate beside the tournament's own, on which its pages stand.
class TournamentPanel : public toolkit::SimpleGroup {
protected:
    TournamentPanel() = default;
    void createChildren() override;
    void initInstance() override;
};

} // namespace game::screens
