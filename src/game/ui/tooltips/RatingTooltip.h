#pragma once

#include "game/ui/tooltips/TitleAndImageTooltip.h"

namespace game::ui {

/// What rating points are. It needs no data.
class RatingTooltip : public TitleAndImageTooltip {
public:
    void setData(const std::any& data) override;

protected:
    RatingTooltip() = default;
};

} // namespace game::ui
