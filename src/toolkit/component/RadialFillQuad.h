#pragma once

#include "toolkit/display/Smart.h"

namespace toolkit {

/// The part of its size that a clock's hand has swept, from below to the left and on. Used as a mask.
class RadialFillQuad : public Smart<display::DisplayObject> {
public:
    double fillAmount() const { return _fillAmount; }
    /// Of a full turn.
    void setFillAmount(double share) { set(_fillAmount, share); }

    display::Rectangle bounds(const display::DisplayObject* target) const override;
    void render(display::Painter& painter) override;

protected:
    explicit RadialFillQuad(double width = 10, double height = 10, uint32_t rgb = 0xFFFFFF) : _rgb(rgb) {
        setOriginalSize(width, height);
    }

private:
    uint32_t _rgb;
    double _fillAmount = 1;
};

} // namespace toolkit
