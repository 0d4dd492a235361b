#pragma once

#include "game/ui/tooltips/BaseTooltip.h"

namespace game::ui {

/// A rune, how far it has grown, and what it gives. Its data is a `std::shared_ptr<data::ItemData>`.
class RuneTooltip : public BaseTooltip {
public:
    void setData(const std::any& data) override;

protected:
    RuneTooltip() = default;
};

} // namespace game::ui
