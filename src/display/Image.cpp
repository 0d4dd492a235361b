#include "display/Image.h"

namespace display {

void Quad::setColor(uint32_t rgb) {
    for (int corner = 0; corner < 4; ++corner)
        setCorner(corner, rgb, 1);
}

void Quad::setCorner(int corner, uint32_t rgb, double alpha) {
    _colors[size_t(corner)] = rgb;
    _alphas[size_t(corner)] = alpha;
    _isOpaque = _alphas == std::array<double, 4>{1, 1, 1, 1};
    changed();
}

void Quad::resize(double width, double height) {
    set(_width, width);
    set(_height, height);
}

Rectangle Quad::bounds(const DisplayObject* target) const {
    return matrixTo(target ? target : this).bounds({0, 0, _width, _height});
}

std::array<Vertex, 4> Quad::corners() const {
    const auto corner = [this](size_t i, double x, double y) {
        return Vertex{float(x), float(y), 0, 0, packColor(_colors[i], _alphas[i])};
    };
    return {corner(0, 0, 0), corner(1, _width, 0), corner(2, 0, _height), corner(3, _width, _height)};
}

void Quad::render(Painter& painter) {
    if (_width > 0 && _height > 0)
        painter.addQuad(nullptr, corners(), _isOpaque);
}

void Image::setTexture(TexturePtr texture) {
    if (_texture == texture)
        return;
    _texture = std::move(texture);
    updatePatch();
}

void Image::setColor(uint32_t rgb) {
    if (_color == rgb)
        return;
    _color = rgb;
    updatePatch();
}

void Image::stretch(double width, double height) {
    const auto isSame = [](double a, double b) { return a == b || (std::isnan(a) && std::isnan(b)); };
    if (isSame(width, _ownWidth) && isSame(height, _ownHeight))
        return;
    _ownWidth = width;
    _ownHeight = height;
    updatePatch();
}

Point Image::size() const {
    return {isSet(_ownWidth) ? _ownWidth : _texture->width(), isSet(_ownHeight) ? _ownHeight : _texture->height()};
}

void Image::setTextureCoordinates(int corner, Point coordinates) {
    _coordinates[size_t(corner)] = coordinates;
    updatePatch();
}

void Image::updatePatch() {
    _storage = _texture ? _texture->storage().get() : nullptr;
    changed();
    if (_texture)
        measurePatch();
}

void Image::measurePatch() {
    _isMeasured = _storage->hasPixels() || _storage->isDrawable(); // Some learn their size from their pixels.
    const Matrix stretched = Matrix::scaling(size().x / _texture->width(), size().y / _texture->height());
    const Rectangle area = stretched.bounds(_texture->content());
    _patch = Patch::over(area, packColor(_color));
    for (size_t i = 0; i < 4; ++i) {
        const Point source = _texture->toStorage(_coordinates[i].x, _coordinates[i].y);
        _patch.uv[i * 2] = float(source.x);
        _patch.uv[i * 2 + 1] = float(source.y);
    }
}

std::array<Vertex, 4> Image::corners() const {
    const auto& [x, y, width, height, rgba, uv] = _patch;
    return {Vertex{x, y, uv[0], uv[1], rgba}, Vertex{x + width, y, uv[2], uv[3], rgba},
        Vertex{x, y + height, uv[4], uv[5], rgba}, Vertex{x + width, y + height, uv[6], uv[7], rgba}};
}

Rectangle Image::bounds(const DisplayObject* target) const {
    const Rectangle own = _texture ? Rectangle{0, 0, size().x, size().y} : Rectangle();
    return matrixTo(target ? target : this).bounds(own);
}

void Image::render(Painter& painter) {
    if (!_storage)
        return;
    if (!_isMeasured) [[unlikely]]
        measurePatch();
    painter.addPatch(_storage, _patch, _storage->isOpaque());
}

} // namespace display
