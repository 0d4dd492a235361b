#pragma once

#include "game/ui/tooltips/BaseTooltip.h"

namespace game::combat {

/// A rune's name and level, and what its spells do. Its data is a `std::shared_ptr<data::ItemData>`.
class CombatRuneTooltip : public ui::BaseTooltip {
public:
    void setData(const std::any& data) override;

protected:
    CombatRuneTooltip() = default;
};

} // namespace game::combat
