#pragma once

#include "toolkit/component/CutImage.h"

namespace toolkit {

/// Corners keep their size, all between them stretches. The usual background of panels and windows.
class ScaleImage : public CutImage {
protected:
    explicit ScaleImage(
        TexturePtr texture, double left = -1, double top = -1, double centerWidth = 1, double centerHeight = 1)
        : CutImage(std::move(texture), left, top, centerWidth, centerHeight) {}

    Slices columns(double width) const override { return horizontal.stretched(width); }
    Slices rows(double height) const override { return vertical.stretched(height); }
};

} // namespace toolkit
