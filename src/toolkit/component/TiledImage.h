#pragma once

#include "toolkit/component/SlicedPicture.h"
#include "toolkit/component/Textured.h"

namespace toolkit {

/// A texture with the rectangle that lies between its corners; shared by all pictures made of it.
struct Scale9Textures {
    TexturePtr texture;
    display::Rectangle centralFrame;
};

/// Corners keep their size; each of the lines between them is stretched, or repeated whole with only the last piece a
/// little longer.
class TiledImage : public Textured<SlicedPicture> {
protected:
    /// The centre is repeated only when both lines are.
    explicit TiledImage(const Scale9Textures& textures, bool repeatHorizontalCenterLine = true,
        bool repeatVerticalCenterLine = true, bool repeatCenterFrame = false);
    void applySize() override;

private:
    display::Rectangle _frame;
    bool _repeatSides;
    bool _repeatTopAndBottom;
    bool _repeatCenter;
};

} // namespace toolkit
