#pragma once

#include "display/DisplayObject.h"
#include "display/Painter.h"

namespace display {

/// A rectangle of plain colour, or of one colour for each corner.
class Quad : public DisplayObject {
public:
    uint32_t color() const { return _colors[0]; }
    void setColor(uint32_t rgb);
    /// Corners: top left, top right, bottom left, bottom right.
    void setCorner(int corner, uint32_t rgb, double alpha = 1);
    /// Its own size, before scaling.
    void resize(double width, double height);
    std::array<Vertex, 4> corners() const;

    Rectangle bounds(const DisplayObject* target) const override;
    void render(Painter& painter) override;
    bool isPlainRectangle() const override { return _isOpaque; }

protected:
    Quad(double width, double height, uint32_t rgb = 0xFFFFFF) : _width(width), _height(height) { setColor(rgb); }

private:
    double _width;
    double _height;
    std::array<uint32_t, 4> _colors{};
    std::array<double, 4> _alphas{1, 1, 1, 1};
    bool _isOpaque = true;
};

/// Shows a texture, at its natural size unless it is stretched.
class Image : public DisplayObject {
public:
    const TexturePtr& texture() const { return _texture; }
    virtual void setTexture(TexturePtr texture);

    /// Its own size, before scaling; NaN is the texture's own.
    void stretch(double width, double height);

    uint32_t color() const { return _color; }
    void setColor(uint32_t rgb);

    /// Where each corner takes its picture from, 0 to 1 across the texture: mirrored and turned pictures.
    Point textureCoordinates(int corner) const { return _coordinates[size_t(corner)]; }
    void setTextureCoordinates(int corner, Point coordinates);
    std::array<Vertex, 4> corners() const;

    Rectangle bounds(const DisplayObject* target) const override;
    void render(Painter& painter) override;

protected:
    explicit Image(TexturePtr texture) { Image::setTexture(std::move(texture)); }

private:
    void updatePatch();
    void measurePatch();
    Point size() const;

    // What the painter reads comes first and lies together.
    Patch _patch;
    bool _isMeasured = false;
    const TextureStorage* _storage = nullptr;
    TexturePtr _texture;
    std::array<Point, 4> _coordinates{Point{0, 0}, Point{1, 0}, Point{0, 1}, Point{1, 1}};
    uint32_t _color = 0xFFFFFF;
    double _ownWidth = UNSET;
    double _ownHeight = UNSET;
};

} // namespace display
