#pragma once

#include "display/Container.h"
#include "toolkit/display/IDisplayObject.h"
#include "toolkit/tooltip/ITooltip.h"

#include <optional>
#include <set>
#include <vector>

namespace toolkit {

class LayerRenderer;

/// A holder of children, and the base of nearly all views.
///
/// A view is written as two classes: the Layout builds what one sees in `createChildren()`, the class derived from it
/// says what it does. Its size is set, or that of its content, or its share of the parent's space.
class SmartDisplayObjectContainer : public display::Container, public IDisplayObject {
public:
    double width() const override;
    void setWidth(double width) override { setFixedWidth(width / scaleX()); }
    double height() const override;
    void setHeight(double height) override { setFixedHeight(height / scaleY()); }
    void setSize(double width, double height) { setWidth(width), setHeight(height); }
    void setVisible(bool isVisible) override;

    /// As layouts measure: the scales of those who hold us don't change the size.
    display::Rectangle bounds(const display::DisplayObject* target) const override;
    /// What takes touches, in our own coordinates; `matrixTo` tells where it is seen.
    virtual display::Rectangle touchArea() const { return {0, 0, sizeComponent().width(), sizeComponent().height()}; }
    void addChildAt(std::shared_ptr<display::DisplayObject> child, int index) override;
    std::shared_ptr<display::DisplayObject> removeChildAt(int index, bool isDisposed = false) override;

    /// Shown when the player taps this view or rests the mouse on it. Touches inside our size are then ours, not our
    /// children's.
    template <class Tooltip>
    void setTooltip(std::any data = {}) {
        setTooltip({[] { return platform::create<Tooltip>(); }, std::move(data)});
    }
    void setTooltip(TooltipSource tooltip);
    void clearTooltip();
    /// Null when it has none.
    const TooltipSource* tooltip() const { return _tooltip.get(); }

    /// Draws all that is in this view by layers: what has the same `layerIndex` in all rows of a list goes to the GPU
    /// together, whatever it shows, the lower layers first.
    bool renderByLayersEnabled() const { return _layers != nullptr; }
    void setRenderByLayersEnabled(bool isEnabled);
    /// For comparison: false draws everything in the order of the tree.
    static void setAllowRenderLayers(bool isAllowed);
    /// For looking at some layers alone; none: all of them.
    static void setRenderOnlyLayers(std::optional<std::set<int>> layers);

    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;
    void render(display::Painter& painter) override;

    bool isReadyToShow() const override { return _isContentReady && _notReadyChildren.empty(); }
    /// What of the subtree is missing, one path a line; empty when nothing is.
    std::string getNotReadyChildrenForLogging() const;

    void resetFillSize() override;
    void updateWrapSize() override;
    void updateFillSize() override;
    /// Settles this subtree at once, for who needs its sizes in the same call.
    void updateSize();

    const Container* childrenForLayers() const override { return this; }
    display::DisplayObject& view() override { return *this; }
    display::LayoutPart* layoutPart() override { return static_cast<IDisplayObject*>(this); }

    ~SmartDisplayObjectContainer() override;

protected:
    SmartDisplayObjectContainer();

    void initInstance() override;
    /// Builds the children, after those of the base class.
    virtual void createChildren();

    /// Data or textures of its own that are still to come.
    void setContentReady(bool isReady);
    virtual void handleReadyToShow() { notifyReadiness(true); }
    virtual void handleNotReadyToShow() { notifyReadiness(false); }
    void handleChildReadiness(IDisplayObject& child, bool isReady) override;
    bool containsPoint(display::Point local) const { return sizeComponent().contains(local); }

private:
    void followChild(IDisplayObject& child, bool isReady);
    void setChildReady(IDisplayObject& child, bool isReady);
    void tellReadiness(bool wasReady);
    void addNotReadyPaths(std::vector<std::string>& paths, const std::string& parentPath) const;

    std::unique_ptr<TooltipSource> _tooltip;
    std::unique_ptr<LayerRenderer> _layers; ///< While we are drawn by layers.
    bool _areChildrenCreated = false;
    bool _isContentReady = true;
    std::vector<IDisplayObject*> _notReadyChildren; ///< Few, and gone from here before they are gone.
};

} // namespace toolkit
