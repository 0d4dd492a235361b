#pragma once

#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/Group.h"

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

/// A group on a tiled background that never ends in a cut tile: it grows to the next whole one.
class TiledBgGroup : public Group {
protected:
    explicit TiledBgGroup(TexturePtr texture, double left = -1, double top = -1, double centerWidth = 10,
                          double centerHeight = 10);
    void createChildren() override;

private:
    class Layout;

    TexturePtr _texture;
    double _left;
    double _top;
    double _centerWidth;
    double _centerHeight;
};

} // namespace toolkit
