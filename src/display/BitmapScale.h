#pragma once

#include "display/DisplayObject.h"
#include "display/Painter.h"

#include <optional>

namespace display {

/// A picture of the overlay that keeps its corners when it is resized: the grid's rectangle stretches both ways, what
/// lies beside it one way. Without a grid it is scaled as a whole.
class BitmapScale : public DisplayObject {
public:
    const TexturePtr& texture() const { return _texture; }
    /// A grid that does not fit the new picture is dropped.
    void setTexture(TexturePtr texture);
    const std::optional<Rectangle>& scale9Grid() const { return _grid; }
    /// Throws when it does not fit the picture.
    void setScale9Grid(std::optional<Rectangle> grid);

    /// With a grid, never smaller than the borders.
    void setSize(double width, double height);
    double width() const override { return _width; }
    void setWidth(double width) override { setSize(width, _height); }
    double height() const override { return _height; }
    void setHeight(double height) override { setSize(_width, height); }

    Rectangle bounds(const DisplayObject* target) const override;
    void render(Painter& painter) override;

protected:
    explicit BitmapScale(TexturePtr texture, std::optional<Rectangle> scale9Grid = {});

private:
    bool fits(const Rectangle& grid) const {
        return grid.right() <= _texture->width() && grid.bottom() <= _texture->height();
    }

    TexturePtr _texture;
    std::optional<Rectangle> _grid;
    double _width;
    double _height;
};

} // namespace display
