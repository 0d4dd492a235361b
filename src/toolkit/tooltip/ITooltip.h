#pragma once

#include "display/Geometry.h"

#include <any>
#include <functional>
#include <memory>

namespace toolkit {

/// A view that tells more of another one. It is made when it is asked for and gone when it is hidden.
class ITooltip {
public:
    virtual ~ITooltip() = default;
    virtual void setData(const std::any& data) = 0;
    /// What it tells of, in the coordinates of the layer on which it stands: it places itself beside that.
    virtual void setTargetPosition(const display::Rectangle& bounds) = 0;
};

using TooltipFactory = std::function<std::shared_ptr<ITooltip>()>;

/// What a view carries that has a tooltip.
struct TooltipSource {
    TooltipFactory factory;
    std::any data;
};

} // namespace toolkit
