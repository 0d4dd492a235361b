#pragma once

#include "game/screens/BaseScreen.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// Tells of the race until the player taps anywhere.
class MiniRatingsNotice : public BaseScreen {
protected:
    MiniRatingsNotice();
    void createChildren() override;
    /// What it tells, from above to below.
    virtual void addContent(toolkit::VerticalGroup& column) = 0;

    std::shared_ptr<display::DisplayObject> cup;
};

} // namespace game::screens
