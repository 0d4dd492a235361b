#pragma once

#include "toolkit/component/CutImage.h"

namespace toolkit {

/// Corners keep their size, all between them is repeated.
class NewTiledImage : public CutImage {
public:
    int getClosestWidth(double width) const { return horizontal.closestLength(width); }
    int getClosestHeight(double height) const { return vertical.closestLength(height); }

protected:
    explicit NewTiledImage(
        TexturePtr texture, double left = -1, double top = -1, double centerWidth = 10, double centerHeight = 10)
        : CutImage(std::move(texture), left, top, centerWidth, centerHeight) {}

    Slices columns(double width) const override { return horizontal.repeated(width); }
    Slices rows(double height) const override { return vertical.repeated(height); }
};

} // namespace toolkit
