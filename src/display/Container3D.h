#pragma once

#include "display/Container.h"
#include "display/InSpace.h"

namespace display {

/// A plain container in space.
class Container3D : public InSpace<Container> {
public:
    Rectangle bounds(const DisplayObject* target) const override {
        const Rectangle own = Container::bounds(this);
        return !target || target == this ? own : placeInSpace().boundsOf(own, *this, target);
    }

protected:
    Container3D() = default;
};

} // namespace display
