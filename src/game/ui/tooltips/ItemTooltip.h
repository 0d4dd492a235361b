#pragma once

#include "game/ui/tooltips/ThingTooltip.h"

namespace game::ui {

/// What an item is. Its data is a `std::shared_ptr<data::ItemData>`.
class ItemTooltip : public ThingTooltip {
public:
    void setData(const std::any& data) override;

protected:
    ItemTooltip() = default;
};

} // namespace game::ui
