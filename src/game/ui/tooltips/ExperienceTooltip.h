#pragma once

#include "game/ui/tooltips/ResourceTooltip.h"

namespace game::ui {

struct ExperienceTooltipData {
    int minValueForNextLevel = 0;
    bool isMaxLevel = false;
    int currentValue = 0;
};

/// Also how far it is to the next level. Its data is an `ExperienceTooltipData`.
class ExperienceTooltip : public ResourceTooltip {
public:
    void setData(const std::any& data) override;

protected:
    ExperienceTooltip() = default;
};

} // namespace game::ui
