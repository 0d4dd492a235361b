#pragma once

#include "toolkit/component/CutImage.h"

namespace toolkit {

/// Grows down only.
class VScale3Bar : public CutImage {
public:
    void setWidth(double) override {}

protected:
    explicit VScale3Bar(TexturePtr texture, double first = -1, double middle = 2);

    Slices columns(double width) const override { return {{0, width, 0, texture()->width()}}; }
    Slices rows(double height) const override { return vertical.stretchedSharply(height); }
};

} // namespace toolkit
