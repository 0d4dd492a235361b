#pragma once

#include "toolkit/display/IDisplayObject.h"

namespace toolkit {

/// Makes a plain object of the display a view of the toolkit: `class SmartImage : public Smart<display::Image>`.
template <class Base>
class Smart : public Base, public IDisplayObject {
public:
    void setVisible(bool isVisible) override {
        if (this->visible() == isVisible)
            return;
        Base::setVisible(isVisible);
        notifySizeChanged();
    }
    // A scale from outside changes the room that the parent's layout must give.
    void setScale(double scale) { Base::setScale(scale), notifySizeChanged(); }
    void setScaleX(double scale) { Base::setScaleX(scale), notifySizeChanged(); }
    void setScaleY(double scale) { Base::setScaleY(scale), notifySizeChanged(); }

    display::DisplayObject& view() override { return *this; }
    display::LayoutPart* layoutPart() override { return static_cast<IDisplayObject*>(this); }

protected:
    using Base::Base;

    void initInstance() override {
        Base::initInstance();
        completeInit();
    }
};

} // namespace toolkit
