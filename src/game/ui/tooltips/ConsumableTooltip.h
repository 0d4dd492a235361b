#pragma once

#include "game/ui/tooltips/SpellTooltip.h"

namespace game::ui {

/// What a potion or another thing with a spell does. Its data is a `std::shared_ptr<data::ItemData>`.
class ConsumableTooltip : public SpellTooltip {
public:
    void setData(const std::any& data) override;

protected:
    ConsumableTooltip() = default;
};

} // namespace game::ui
