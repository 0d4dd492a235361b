#pragma once

#include "display/DisplayObject.h"
#include "display/Painter.h"

#include <vector>

namespace skeleton {

/// A polygon, hollows allowed, that others are cut to.
class ClipShape : public display::DisplayObject {
public:
    /// x and y in turn; to be filled by whoever knows them.
    std::vector<float>& points() { return _points; }
    /// After the points have changed.
    void cutIntoTriangles();

    display::Rectangle bounds(const display::DisplayObject*) const override { return {}; }
    void render(display::Painter& painter) override;

protected:
    ClipShape() = default;

private:
    double area(size_t a, size_t b, size_t c) const;
    bool isEar(size_t place, double side) const;

    std::vector<float> _points;
    std::vector<size_t> _rest; ///< Corners that are not cut off yet.
    std::vector<display::Vertex> _corners;
};

} // namespace skeleton
