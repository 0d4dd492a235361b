#pragma once

#include "display/InSpace.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace toolkit {

/// The base of views that turn in space: cards, coins. Layouts see them as they would lie flat, so that nothing round
/// them moves while they turn; touches reach what is seen.
class SmartContainer3D : public display::InSpace<SmartDisplayObjectContainer> {
public:
    /// Its depth counts there too: it is drawn as a whole.
    const Container* childrenForLayers() const override { return nullptr; }

protected:
    SmartContainer3D() = default;
};

} // namespace toolkit
