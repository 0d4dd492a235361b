#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

#include "toolkit/component/groups/scrollable/VelocityScroller.h"

namespace toolkit {

namespace {

constexpr double IDLE_ARROW_ALPHA = 0.5;

void showArrow(const std::shared_ptr<ButtonComponent>& arrow, bool isUseful) {
    if (!arrow)
        return;
    arrow->setTouchable(isUseful);
    arrow->setAlpha(isUseful ? 1 : IDLE_ARROW_ALPHA);
}

} // namespace

void VerticalScrollableGroup::setVScrollbar(std::shared_ptr<VScrollbar> scrollbar) {
    constexpr std::array TYPES{
        VScrollbar::CHANGE, VScrollbar::EVENT_SCROLL_UP_TRIGGERED, VScrollbar::EVENT_SCROLL_DOWN_TRIGGERED};
    const platform::EventHandler handler{this, &VerticalScrollableGroup::handleScrollbar};
    const auto former = std::exchange(_vScrollbar, std::move(scrollbar));
    for (const auto type : TYPES) {
        if (former)
            former->removeEventListener(type, handler);
        if (_vScrollbar)
            _vScrollbar->addEventListener(type, handler);
    }
    if (_vScrollbar)
        _vScrollbar->setProgress(scrollProgress());
}

void VerticalScrollableGroup::handleScrollbar(platform::Event& event) {
    if (event.type() == VScrollbar::CHANGE)
        setScrollProgress(_vScrollbar->progress());
    else if (event.type() == VScrollbar::EVENT_SCROLL_UP_TRIGGERED)
        scrollUp();
    else
        scrollDown();
}

void VerticalScrollableGroup::setArrows(std::shared_ptr<ButtonComponent> up, std::shared_ptr<ButtonComponent> down) {
    const platform::EventHandler upHandler{this, &VerticalScrollableGroup::scrollUp};
    const platform::EventHandler downHandler{this, &VerticalScrollableGroup::scrollDown};
    if (_arrowUp)
        _arrowUp->removeEventListener(ButtonComponent::TRIGGERED, upHandler);
    if (_arrowDown)
        _arrowDown->removeEventListener(ButtonComponent::TRIGGERED, downHandler);
    _arrowUp = std::move(up);
    _arrowDown = std::move(down);
    if (_arrowUp)
        _arrowUp->addEventListener(ButtonComponent::TRIGGERED, upHandler);
    if (_arrowDown)
        _arrowDown->addEventListener(ButtonComponent::TRIGGERED, downHandler);
}

void VerticalScrollableGroup::scrollUp() {
    scroller->upButtonTriggered();
}

void VerticalScrollableGroup::scrollDown() {
    scroller->downButtonTriggered();
}

void VerticalScrollableGroup::handleOffsetChanged() {
    if (_vScrollbar)
        _vScrollbar->setProgress(scrollProgress());
    showArrow(_arrowUp, needScrolling() && scrollOffset() < 0);
    showArrow(_arrowDown, needScrolling() && scrollOffset() > minPosition());
    BaseScrollableGroup::handleOffsetChanged();
}

} // namespace toolkit
