#pragma once

#include "toolkit/component/groups/GravityLayout.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <functional>

namespace toolkit {

/// Measures and places its children anew when something changed that matters, once a frame at most.
class Group : public SmartDisplayObjectContainer {
public:
    double contentWidth() const override { return width() - _padding.horizontal() * scaleX(); }
    double contentHeight() const override { return height() - _padding.vertical() * scaleY(); }
    double fillWidthPerChild() const override { return _layout->getFillWidthPerChild(contentWidth()); }
    double fillHeightPerChild() const override { return _layout->getFillHeightPerChild(contentHeight()); }

    /// Space inside, round the children.
    Borders& padding() { return _padding; }
    const Borders& padding() const { return _padding; }
    virtual HorizontalAlign hAlign() const { return _layout->hAlign; }
    virtual void setHAlign(HorizontalAlign align);
    virtual VerticalAlign vAlign() const { return _layout->vAlign; }
    virtual void setVAlign(VerticalAlign align);
    /// Places are cut to whole pixels; so it is unless told otherwise.
    virtual void setPixelPerfect(bool isPixelPerfect);
    /// Invisible children take no room; so it is unless told otherwise.
    void setIgnoreInvisible(bool isIgnoring);

    /// Shows the children that reach into the area, in our own coordinates, and hides the others, all without a new
    /// layout. Only for groups that don't ignore invisible children: in others the rest would close up.
    void hideChildren(const display::Rectangle& seenArea);
    /// Brings the number of children to the count, from the end: what is there is kept, what is too much is disposed.
    void addOrRemoveItems(const std::function<std::shared_ptr<display::DisplayObject>()>& factory, int count);
    /// A child of this class for each record, in their order: those that are there show others.
    template <class Child, class Records, class Show, class... Args>
    void showRecords(const Records& records, Show show, const Args&... args) {
        addOrRemoveItems([&] { return platform::create<Child>(args...); }, int(records.size()));
        int place = 0;
        for (const auto& record : records)
            std::invoke(show, static_cast<Child&>(*childAt(place++)), record);
    }

    void addChildAt(std::shared_ptr<display::DisplayObject> child, int index) override;
    std::shared_ptr<display::DisplayObject> removeChildAt(int index, bool isDisposed = false) override;
    void setChildIndex(const display::DisplayObject& child, int index) override;

    void removeAllChildren(bool isDisposed = false) override;

    void updateWrapSize() override;
    void updateFillSize() override;
    void prerender() override;
    void render(display::Painter& painter) override;

    // For developers, who want to see what groups do.
    static bool showDebugLog;     ///< A line for each new layout.
    static bool showDebugOverlay; ///< Groups flash up when they lay themselves out.
    /// Fills the group below its children, as a child of its own; 0 ends it.
    void setDebugBgColor(uint32_t argb);

protected:
    explicit Group(std::unique_ptr<BaseLayout> layout = std::make_unique<GravityLayout>())
        : _layout(std::move(layout)) {}
    void initInstance() override;
    void handleSizeSet() override { _needUpdateSize = true; }
    void handleChildSizeChanged() override;

    /// Lays out anew with the next frame; parents hear of it while our size hangs on the content.
    void layoutChanged();
    BaseLayout& layout() const { return *_layout; }

private:
    std::unique_ptr<BaseLayout> _layout;
    Borders _padding;
    std::shared_ptr<display::DisplayObject> _debugBg;
    int _overlayVisibleFrames = 0;
    bool _needUpdateSize = true;
    bool _areParentsTold = false; ///< Of what has changed since the last layout.
};

} // namespace toolkit
