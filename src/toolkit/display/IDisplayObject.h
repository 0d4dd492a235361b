#pragma once

#include "display/DisplayObject.h"
#include "toolkit/display/SizeComponent.h"

namespace toolkit {

/// What all views of the toolkit have in common, whatever they show: a size that a layout can settle, and readiness to
/// be seen.
///
/// Sizes settle in three passes: what fills counts as nothing, then contents are measured from the inside out, then the
/// space is shared from the outside in.
class IDisplayObject : public display::LayoutPart {
public:
    /// Told, without bubbling, when something changed that the parent's layout should know.
    static constexpr std::string_view SIZE_CHANGED = "sizeChanged";
    static constexpr std::string_view EVENT_READY = "displayObjectReady";
    static constexpr std::string_view EVENT_NOT_READY = "displayObjectNotReady";

    /// Null for plain objects of the display.
    static IDisplayObject* of(display::DisplayObject* object) {
        return object ? static_cast<IDisplayObject*>(object->layoutPart()) : nullptr;
    }

    virtual display::DisplayObject& view() = 0;
    const display::DisplayObject& view() const { return const_cast<IDisplayObject*>(this)->view(); }

    SizeType widthType() const { return _size.widthType; }
    void setWidthType(SizeType type) { changeType(_size.widthType, type); }
    SizeType heightType() const { return _size.heightType; }
    void setHeightType(SizeType type) { changeType(_size.heightType, type); }

    HorizontalAlign horizontalGravity() const { return _size.horizontalGravity; }
    void setHorizontalGravity(HorizontalAlign gravity) { change(_size.horizontalGravity, gravity); }
    VerticalAlign verticalGravity() const { return _size.verticalGravity; }
    void setVerticalGravity(VerticalAlign gravity) { change(_size.verticalGravity, gravity); }

    // In one breath, as views are written: `add<GameImage>("shop.bg")->fillWidth().place(Anchor::TOP, {.top = 20})`.
    IDisplayObject& fill() { return fillWidth().fillHeight(); }
    IDisplayObject& fillWidth() { return setWidthType(SizeType::FILL), *this; }
    IDisplayObject& fillHeight() { return setHeightType(SizeType::FILL), *this; }
    IDisplayObject& center() { return place(Anchor::CENTER); }
    /// Where in the parent, and how far from its edges.
    IDisplayObject& place(Anchor anchor, const Gaps& margins = {});
    IDisplayObject& onLayer(int index) { return layerIndex = index, *this; }

    /// Where it is drawn when a view above draws by layers; 0 is that of the nearest view with one.
    int layerIndex = 0;
    /// What a view above that draws by layers draws in our place; null: ourselves, as a whole.
    virtual const display::Container* childrenForLayers() const { return nullptr; }

    Borders& margin() { return _size.margin; }
    const Borders& margin() const { return _size.margin; }
    bool sizeInited() const { return _size.isInited; }

    /// The space inside.
    virtual double contentWidth() const { return view().width(); }
    virtual double contentHeight() const { return view().height(); }
    /// What each child that fills is offered.
    virtual double fillWidthPerChild() const { return contentWidth(); }
    virtual double fillHeightPerChild() const { return contentHeight(); }

    /// All that is needed to be shown has arrived.
    virtual bool isReadyToShow() const { return true; }

    /// Hides or shows without a new layout: for culling.
    void setVisibleWithoutEvent(bool isVisible) { view().display::DisplayObject::setVisible(isVisible); }

    virtual void resetFillSize();
    virtual void updateWrapSize();
    virtual void updateFillSize();

protected:
    ~IDisplayObject() = default;

    /// A width, a height or the way in which one is found was set.
    virtual void handleSizeSet() {}
    /// Runs when the size has been settled, before a layout moves the children.
    virtual void handleSizeUpdated() {}
    /// A child says that its size, or what a layout reads of it, has changed.
    virtual void handleChildSizeChanged() {}
    /// A child says that all it needs to be shown has arrived, or that something is missing again.
    virtual void handleChildReadiness(IDisplayObject& /*child*/, bool /*isReady*/) {}

    void notifySizeChanged();
    void notifyReadiness(bool isReady);
    void takeFillSize();

    const SizeComponent& sizeComponent() const { return _size; }
    double originalWidth() const { return _size.measured.width; }
    void setOriginalWidth(double width) { _size.measured.width = width; }
    double originalHeight() const { return _size.measured.height; }
    void setOriginalHeight(double height) { _size.measured.height = height; }
    void setOriginalSize(double width, double height) { _size.measured = {width, height}; }
    void setFinalWidth(double width) { _size.final.width = width; }
    void setFinalHeight(double height) { _size.final.height = height; }
    /// A size from outside: the axis keeps it.
    void setFixedWidth(double width);
    void setFixedHeight(double height);

    void completeInit();

private:
    void setFixed(double& length, double value, SizeType& type);
    void changeType(SizeType& type, SizeType value);
    template <class T>
    void change(T& field, T value) {
        if (std::exchange(field, value) != value)
            notifySizeChanged();
    }

    SizeComponent _size;
};

} // namespace toolkit
