#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace toolkit {

/// A container that shows its children only inside a rectangle: cells that fall into the field from above come into
/// sight at its edge.
class SmartSprite : public SmartDisplayObjectContainer {
public:
    const display::Rectangle& clip() const { return _clip; }
    /// In our own coordinates; empty: no clip.
    void setClip(const display::Rectangle& clip) { set(_clip, clip); }

    // Unlike a container's, the size given is its own, before scaling.
    void setWidth(double width) override { setFixedWidth(width); }
    void setHeight(double height) override { setFixedHeight(height); }

    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;
    void render(display::Painter& painter) override;
    /// Its clip counts there too: it is drawn as a whole.
    const Container* childrenForLayers() const override { return nullptr; }

protected:
    SmartSprite() = default;

private:
    display::Rectangle _clip;
};

} // namespace toolkit
