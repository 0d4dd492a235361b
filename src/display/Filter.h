#pragma once

#include "display/DisplayObject.h"
#include "display/Painter.h"

namespace display {

/// Changes how an object looks: the object is drawn into a texture, and the filter draws that.
class Filter {
public:
    virtual ~Filter() = default;

    /// How far the result may reach beyond the object, in pixels.
    virtual double margin() const { return 0; }
    /// The picture is made once, however the object above grows and shrinks.
    virtual bool isStill() const { return false; }
    /// How sharp the picture needs to be: 1 is as sharp as the screen.
    virtual double resolution() const { return 1; }
    /// `area` is where the picture belongs in the painter's coordinates.
    virtual void draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) = 0;
};

/// Changes nothing: the object is drawn once and then moves, grows and fades as one picture.
class StillFilter final : public Filter {
public:
    explicit StillFilter(double margin = 0) : _margin(margin) {}
    double margin() const override { return _margin; }
    bool isStill() const override { return true; }
    void draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) override;

private:
    double _margin;
};

/// Each colour becomes a sum of all: four rows of red, green, blue, alpha and an offset on the scale to 255. Works on
/// straight colours.
class ColorMatrixFilter final : public Filter {
public:
    using Rows = std::array<double, 20>;

    explicit ColorMatrixFilter(const Rows& rows);
    void draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) override;

private:
    Effect _effect;
};

/// Smears a picture sideways and up and down, four times as far as the numbers say. The resolution trades sharpness for
/// time.
class BlurFilter final : public Filter {
public:
    BlurFilter(double blurX, double blurY, double resolution = 1)
        : _blurX(blurX), _blurY(blurY), _resolution(resolution) {}

    double blurX() const { return _blurX; }
    void setBlurX(double blur) { _blurX = blur, DisplayObject::picturesChanged(); }
    double blurY() const { return _blurY; }
    void setBlurY(double blur) { _blurY = blur, DisplayObject::picturesChanged(); }
    double resolution() const override { return _resolution; }
    void setResolution(double resolution) { _resolution = resolution, DisplayObject::picturesChanged(); }

    double margin() const override;
    void draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) override;

private:
    double _blurX;
    double _blurY;
    double _resolution;
};

} // namespace display
