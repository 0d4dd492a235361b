#pragma once

#include <functional>
#include <utility>

namespace toolkit {

/// Space kept on each side: outside a view as its margin, inside a group as its padding.
class Borders {
public:
    Borders(double left = 0, double right = 0, double top = 0, double bottom = 0)
        : _left(left), _right(right), _top(top), _bottom(bottom) {}

    double left() const { return _left; }
    double right() const { return _right; }
    double top() const { return _top; }
    double bottom() const { return _bottom; }
    double horizontal() const { return _left + _right; }
    double vertical() const { return _top + _bottom; }

    void setLeft(double pixels) { set(_left, pixels); }
    void setRight(double pixels) { set(_right, pixels); }
    void setTop(double pixels) { set(_top, pixels); }
    void setBottom(double pixels) { set(_bottom, pixels); }
    /// Tells of the change even if there is none.
    void setTo(double left, double right, double top, double bottom) {
        _left = left, _right = right, _top = top, _bottom = bottom;
        notify();
    }
    void setTo(double all) { setTo(all, all, all, all); }

    void setUpdateCallback(std::function<void()> callback) { _updateCallback = std::move(callback); }

private:
    void set(double& side, double pixels) {
        if (std::exchange(side, pixels) != pixels)
            notify();
    }
    void notify() const {
        if (_updateCallback)
            _updateCallback();
    }

    double _left;
    double _right;
    double _top;
    double _bottom;
    std::function<void()> _updateCallback;
};

} // namespace toolkit
