#pragma once

#include "sandbox/content/paint/Colour.h"

#include <string>
#include <vector>

namespace sandbox::content {

/// A picture being painted. Nothing outside its edges is ever touched.
class Picture {
public:
    Picture() = default;
    Picture(int width, int height, Colour fill = {})
        : _width(width), _height(height), _pixels(size_t(width) * size_t(height), fill) {}

    int width() const { return _width; }
    int height() const { return _height; }
    bool isInside(int x, int y) const { return x >= 0 && y >= 0 && x < _width && y < _height; }
    Colour& at(int x, int y) { return _pixels[size_t(y) * size_t(_width) + size_t(x)]; }
    const Colour& at(int x, int y) const { return _pixels[size_t(y) * size_t(_width) + size_t(x)]; }

    Picture& draw(const Picture& other, int x = 0, int y = 0, float alpha = 1);
    /// As light: what is there gets brighter, nothing is covered.
    Picture& shine(const Picture& other, int x = 0, int y = 0, float strength = 1);

    Picture part(int x, int y, int width, int height) const;
    /// Each pixel the mean of those it stands for.
    Picture resized(int width, int height) const;
    Picture mirrored() const;

    std::string png() const;
    std::string jpeg(int quality) const;
    /// Throws when there is no such PNG.
    static Picture load(const std::string& path);

private:
    int _width = 0;
    int _height = 0;
    std::vector<Colour> _pixels;
};

} // namespace sandbox::content
