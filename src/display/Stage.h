#pragma once

#include "display/Container.h"

namespace display {

/// The root of a tree that is shown: its size in logical pixels, apart from that of the window.
class Stage : public Container {
public:
    double width() const override { return _width; }
    double height() const override { return _height; }
    void resize(double width, double height) { set(_width, width), set(_height, height); }
    uint32_t color() const { return _color; }
    void setColor(uint32_t rgb) { set(_color, rgb); }

protected:
    Stage(double width, double height) : _width(width), _height(height) {}

private:
    double _width;
    double _height;
    uint32_t _color = 0;
};

} // namespace display
