#pragma once

#include "toolkit/component/groups/Group.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace toolkit {

class VelocityScroller;

enum class ScrollAxis { HORIZONTAL, VERTICAL };

/// Shows a part of its content, which may be larger, and moves it under the player's finger along one axis.
///
/// Long lists are one group in the content that does not ignore invisible children: its rows outside the window are
/// hidden, and so neither drawn nor settled, but keep their places.
class BaseScrollableGroup : public Group {
public:
    /// Called after each change of the offset.
    platform::Callback<void()> offsetChangedCallback;

    /// Holds the content, and is what moves.
    const std::shared_ptr<SimpleGroup>& container() const { return _container; }
    void addContentObject(std::shared_ptr<display::DisplayObject> object) { _container->addChild(std::move(object)); }
    Borders& contentPadding() { return _container->padding(); }

    /// How the content is stacked, and where it rests when it is smaller than the window.
    HorizontalAlign hAlign() const override { return _container->hAlign(); }
    void setHAlign(HorizontalAlign align) override;
    VerticalAlign vAlign() const override { return _container->vAlign(); }
    void setVAlign(VerticalAlign align) override;
    void setPixelPerfect(bool isPixelPerfect) override;

    /// False: neither finger nor wheel nor arrows move the content.
    bool scrollable() const { return _isScrollable; }
    void setScrollable(bool isScrollable) { _isScrollable = isScrollable; }
    /// The content is larger than the window.
    bool needScrolling() const { return _minPosition < 0; }

    /// The place of the content: 0 shows its start, negative ones what follows. It never leaves its ends.
    double scrollOffset() const { return isVertical() ? _container->y() : _container->x(); }
    void setScrollOffset(double offset);
    /// 0 shows the start, 1 the end. Setting it stops whatever moves.
    double scrollProgress() const;
    void setScrollProgress(double progress);
    /// The same, but a group that has no size yet keeps it in mind.
    void scrollTo(double progress);
    /// Brings this place of the content to the middle of the window, or as near as it can be.
    void scrollToPosition(double position);

    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;

protected:
    explicit BaseScrollableGroup(ScrollAxis axis) : _axis(axis) {}
    void createChildren() override;
    void initInstance() override;
    void destroy() override;
    void handleSizeSet() override;
    void handleSizeUpdated() override;
    virtual void handleOffsetChanged() { offsetChangedCallback(); }

    /// The offset that shows the end of the content.
    double minPosition() const { return _minPosition; }

    std::shared_ptr<VelocityScroller> scroller;

private:
    bool isVertical() const { return _axis == ScrollAxis::VERTICAL; }
    /// Our own, in our own coordinates.
    display::Rectangle window() const { return {0, 0, width() / scaleX(), height() / scaleY()}; }
    double windowLength() const { return isVertical() ? window().height : window().width; }
    double contentLength() const { return isVertical() ? _container->height() : _container->width(); }
    double defaultPosition() const;
    void restContent();
    void placeContent(double offset);
    void cutToWindow();
    void hideUnseen();

    const ScrollAxis _axis;
    std::shared_ptr<SimpleGroup> _container;
    double _minPosition = 0;
    std::function<void()> _scrollWhenSized; ///< Asked for before there was anything to scroll.
    bool _isSizeUpdated = false;
    bool _isScrollable = true;
};

} // namespace toolkit
