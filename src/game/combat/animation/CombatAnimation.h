#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// Something that is played once above the duel and then is gone.
class CombatAnimation : public toolkit::SmartDisplayObjectContainer {
public:
    /// What follows may begin. Some animations say so before they are over, and once more at their end.
    static constexpr std::string_view COMPLETE = "complete";

    virtual void show() {}

protected:
    CombatAnimation() = default;
    void initInstance() override;

    /// Tells, and ends.
    void complete();
};

} // namespace game::combat
