#pragma once

#include "display/Container.h"

namespace display {

/// The root of a tree that is shown: its size in logical pixels, apart from that of the window.
class Stage : public Container {
public:
    /// The window has another size. Whoever scales the stage listens to the window itself, ahead of the views.
    static constexpr std::string_view RESIZE = "resize";

    double width() const override { return _width; }
    double height() const override { return _height; }
    void resize(double width, double height) { set(_width, width), set(_height, height); }
    uint32_t color() const { return _color; }
    void setColor(uint32_t rgb) { set(_color, rgb); }

    /// Where nothing else is hit, the stage itself is.
    DisplayObject* hitTest(Point local, bool isForTouch = false) override;

    /// Raises "enterFrame" at all on this stage who listen to it.
    void enterFrame(double seconds);
    static void addFrameListener(DisplayObject& object);

protected:
    Stage(double width, double height) : _width(width), _height(height) {}

private:
    double _width;
    double _height;
    uint32_t _color = 0;
};

} // namespace display
