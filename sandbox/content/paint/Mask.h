#pragma once

#include <functional>
#include <vector>

using cairo_t = struct _cairo;

namespace sandbox::content {

/// A shape: how much of each pixel it covers. Also carries heights and distances.
class Mask {
public:
    Mask() = default;
    Mask(int width, int height, float value = 0)
        : _width(width), _height(height), _values(size_t(width) * size_t(height), value) {}
    /// What is painted in any colour becomes the shape.
    static Mask drawn(int width, int height, const std::function<void(cairo_t*)>& paint);

    int width() const { return _width; }
    int height() const { return _height; }
    float& at(int x, int y) { return _values[size_t(y) * size_t(_width) + size_t(x)]; }
    float at(int x, int y) const { return _values[size_t(y) * size_t(_width) + size_t(x)]; }
    /// Beyond the edges the border goes on.
    float near(int x, int y) const;

    Mask blurred(float radius) const;
    /// For pixels inside, how far it is to the edge of the shape; 0 outside.
    Mask depth() const;
    /// Larger on every side by so many pixels, with round corners; smaller by negative ones.
    Mask grown(float pixels) const;
    /// Without its holes, and without clefts up to so many pixels wide.
    Mask closed(float pixels) const;
    Mask moved(int x, int y) const;
    Mask inverted() const;

    Mask operator*(const Mask& other) const;
    Mask operator*(float factor) const;
    Mask without(const Mask& other) const { return *this * other.inverted(); }
    Mask joined(const Mask& other) const;

private:
    int _width = 0;
    int _height = 0;
    std::vector<float> _values;
};

} // namespace sandbox::content
