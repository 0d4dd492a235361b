#pragma once

#include "toolkit/component/groups/Group.h"
#include "toolkit/textures/TexturesManager.h"

namespace toolkit {

/// A group on a tiled background that never ends in a cut tile: it grows to the next whole one.
class TiledBgGroup : public Group {
protected:
    explicit TiledBgGroup(
        TexturePtr texture, double left = -1, double top = -1, double centerWidth = 10, double centerHeight = 10);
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
