#pragma once

#include "game/core/Waiting.h"
#include "game/screens/BaseScreen.h"

namespace game::screens {

/// The base of the screens on which avatars are dressed: what is looked at stands large on the left, all avatars on the
/// right, and below both what there is to say and to do.
class WearScreen : public BaseScreen {
protected:
    static constexpr double GAP = 20;

    WearScreen();
    void createChildren() override;
    void completeHide() override;

    /// For who has nothing to show. Screens can't be closed while they open.
    void closeSoon();

    std::shared_ptr<toolkit::SimpleGroup> stage; ///< All the room that is left.
    std::shared_ptr<toolkit::SimpleGroup> side;  ///< As wide as what is put there.
    std::shared_ptr<toolkit::SimpleGroup> foot;
    core::InputLock inputLock; ///< While something moves.
    core::Waiting waiting;     ///< Until what is worn has changed.
};

} // namespace game::screens
