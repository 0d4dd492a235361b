#include "display/BitmapScale.h"

#include "platform/Error.h"

#include <algorithm>
#include <array>

namespace display {

BitmapScale::BitmapScale(TexturePtr texture, std::optional<Rectangle> scale9Grid)
    : _texture(std::move(texture)), _width(_texture->width()), _height(_texture->height()) {
    setScale9Grid(scale9Grid);
}

void BitmapScale::setTexture(TexturePtr texture) {
    _texture = std::move(texture);
    if (_grid && !fits(*_grid))
        _grid.reset();
    _width = _texture->width();
    _height = _texture->height();
    changed();
}

void BitmapScale::setScale9Grid(std::optional<Rectangle> grid) {
    if (grid && !fits(*grid))
        throw platform::Error("#001 - The _scale9Grid does not match the original BitmapData");
    set(_grid, grid);
    setSize(_width, _height);
}

void BitmapScale::setSize(double width, double height) {
    if (_grid) {
        width = std::max(width, _texture->width() - _grid->width);
        height = std::max(height, _texture->height() - _grid->height);
    }
    set(_width, width);
    set(_height, height);
}

Rectangle BitmapScale::bounds(const DisplayObject* target) const {
    return matrixTo(target ? target : this).bounds({0, 0, _width, _height});
}

void BitmapScale::render(Painter& painter) {
    const Rectangle whole{0, 0, _texture->width(), _texture->height()};
    const Rectangle grid = _grid.value_or(whole);
    const std::array sourceX{0.0, grid.x, grid.right(), whole.width};
    const std::array sourceY{0.0, grid.y, grid.bottom(), whole.height};
    const std::array targetX{0.0, grid.x, _width - (whole.width - grid.right()), _width};
    const std::array targetY{0.0, grid.y, _height - (whole.height - grid.bottom()), _height};
    const auto corner = [&](size_t column, size_t row) {
        const Point source = _texture->toStorage(sourceX[column] / whole.width, sourceY[row] / whole.height);
        return Vertex{float(targetX[column]), float(targetY[row]), float(source.x), float(source.y)};
    };
    for (size_t row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column)
            if (targetX[column] < targetX[column + 1] && targetY[row] < targetY[row + 1])
                painter.addQuad(_texture->storage().get(), {corner(column, row), corner(column + 1, row),
                                                               corner(column, row + 1), corner(column + 1, row + 1)});
}

} // namespace display
