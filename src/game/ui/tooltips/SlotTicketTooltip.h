#pragma once

#include "game/ui/tooltips/TitleAndImageTooltip.h"

namespace game::ui {

/// What a ticket of the slot machine is. It needs no data.
class SlotTicketTooltip : public TitleAndImageTooltip {
public:
    void setData(const std::any& data) override;

protected:
    SlotTicketTooltip() = default;
};

} // namespace game::ui
