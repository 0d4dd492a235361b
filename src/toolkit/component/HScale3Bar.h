#pragma once

#include "toolkit/component/CutImage.h"

namespace toolkit {

/// Grows across only: buttons, ribbons, separators. Its height is the texture's.
class HScale3Bar : public CutImage {
public:
    void setHeight(double) override {}

protected:
    explicit HScale3Bar(TexturePtr texture, double first = -1, double middle = 2);

    Slices columns(double width) const override { return horizontal.stretchedSharply(width); }
    Slices rows(double height) const override { return {{0, height, 0, texture()->height()}}; }
};

} // namespace toolkit
