#pragma once

#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// One win in a row: which it is, and what it brings.
class StreakReward : public toolkit::VerticalGroup {
public:
    struct Step {
        int streak; ///< 1 for the first win.
        int coins;
        bool isReached;
        bool isNext;
    };

protected:
    explicit StreakReward(const Step& step);
    void createChildren() override;

private:
    Step _step;
};

} // namespace game::screens
