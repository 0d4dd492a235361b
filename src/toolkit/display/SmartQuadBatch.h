#pragma once

#include "display/QuadBatch.h"
#include "toolkit/display/Smart.h"

namespace toolkit {

/// Many pictures as one view, such as the tiles of a background. As large as it is told to be, otherwise as what is in
/// it.
class SmartQuadBatch : public Smart<display::QuadBatch> {
public:
    double width() const override {
        const double own = sizeComponent().width();
        return isSet(own) ? own * scaleX() : QuadBatch::width();
    }
    double height() const override {
        const double own = sizeComponent().height();
        return isSet(own) ? own * scaleY() : QuadBatch::height();
    }
    // The size given is its own, before scaling.
    void setWidth(double width) override { setFixedWidth(width); }
    void setHeight(double height) override { setFixedHeight(height); }

protected:
    SmartQuadBatch() = default;
};

} // namespace toolkit
