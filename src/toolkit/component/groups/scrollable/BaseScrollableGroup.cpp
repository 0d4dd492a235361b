#include "toolkit/component/groups/scrollable/BaseScrollableGroup.h"

#include "corelib/MathUtils.h"
#include "display/Image.h"
#include "toolkit/component/groups/scrollable/VelocityScroller.h"
#include "toolkit/stage/StageSizeProcessor.h"

#include <algorithm>
#include <cmath>

namespace toolkit {

using display::Rectangle;

void BaseScrollableGroup::createChildren() {
    Group::createChildren();
    _container = add<SimpleGroup>();
}

void BaseScrollableGroup::initInstance() {
    Group::initInstance();
    scroller = platform::create<VelocityScroller>(*this, _axis);
}

void BaseScrollableGroup::destroy() {
    scroller->dispose();
    Group::destroy();
}

// --- Sizes ---

void BaseScrollableGroup::handleSizeSet() {
    Group::handleSizeSet();
    // Along the axis the content is as long as it likes; across it follows the window, if that has a size of its own.
    const auto typeAcross = [](SizeType own) { return own == SizeType::WRAP ? SizeType::WRAP : SizeType::FILL; };
    if (isVertical())
        _container->setWidthType(typeAcross(widthType()));
    else
        _container->setHeightType(typeAcross(heightType()));
}

void BaseScrollableGroup::handleSizeUpdated() {
    Group::handleSizeUpdated();
    _isSizeUpdated = true;
    _minPosition = std::trunc(windowLength() - contentLength());
    cutToWindow();
    if (needScrolling() && _scrollWhenSized)
        std::exchange(_scrollWhenSized, nullptr)();
    else
        setScrollOffset(scrollOffset());
}

void BaseScrollableGroup::cutToWindow() {
    // What reaches from one end of the stage to the other needs no cutting.
    const int stageLength = isVertical() ? StageSizeProcessor::height() : StageSizeProcessor::width();
    if (windowLength() >= stageLength) {
        setMask(nullptr);
        return;
    }
    const double maskWidth = std::max(window().width, 1.0), maskHeight = std::max(window().height, 1.0);
    if (!mask())
        setMask(platform::create<display::Quad>(maskWidth, maskHeight));
    static_cast<display::Quad&>(*mask()).resize(maskWidth, maskHeight);
}

void BaseScrollableGroup::setPixelPerfect(bool isPixelPerfect) {
    Group::setPixelPerfect(isPixelPerfect);
    _container->setPixelPerfect(isPixelPerfect);
}

// --- Where the content stands ---

void BaseScrollableGroup::setHAlign(HorizontalAlign align) {
    _container->setHAlign(align);
    restContent();
}

void BaseScrollableGroup::setVAlign(VerticalAlign align) {
    _container->setVAlign(align);
    restContent();
}

double BaseScrollableGroup::defaultPosition() const {
    const bool isCentered = isVertical() ? vAlign() == VerticalAlign::CENTER : hAlign() == HorizontalAlign::CENTER;
    const bool isAtEnd = isVertical() ? vAlign() == VerticalAlign::BOTTOM : hAlign() == HorizontalAlign::RIGHT;
    return isCentered ? std::trunc(_minPosition / 2) : isAtEnd ? _minPosition : 0;
}

void BaseScrollableGroup::restContent() {
    if (!needScrolling())
        placeContent(defaultPosition());
}

void BaseScrollableGroup::placeContent(double offset) {
    if (isVertical())
        _container->setY(offset);
    else
        _container->setX(offset);
}

void BaseScrollableGroup::setScrollOffset(double offset) {
    placeContent(needScrolling() ? std::clamp(offset, _minPosition, 0.0) : defaultPosition());
    hideUnseen();
    handleOffsetChanged();
}

void BaseScrollableGroup::hideUnseen() {
    for (const auto& child : _container->children())
        if (auto* part = dynamic_cast<Group*>(child.get())) {
            Rectangle seen = window();
            seen.x = -_container->x() - part->x();
            seen.y = -_container->y() - part->y();
            part->hideChildren(seen);
        }
}

double BaseScrollableGroup::scrollProgress() const {
    return corelib::MathUtils::inverseLerp(0, _minPosition, scrollOffset());
}

void BaseScrollableGroup::setScrollProgress(double progress) {
    scroller->reset();
    setScrollOffset(_minPosition * std::clamp(progress, 0.0, 1.0));
}

void BaseScrollableGroup::scrollTo(double progress) {
    if (_isSizeUpdated)
        setScrollProgress(progress);
    else
        _scrollWhenSized = [this, progress] { setScrollProgress(progress); };
}

void BaseScrollableGroup::scrollToPosition(double position) {
    const auto scroll = [this, position] {
        setScrollProgress(_minPosition == 0 ? 0 : (windowLength() / 2 - position) / _minPosition);
    };
    if (!_isSizeUpdated) {
        _scrollWhenSized = scroll;
        return;
    }
    updateSize(); // Rows may have come since the last frame.
    scroll();
}

// --- Touches ---

display::DisplayObject* BaseScrollableGroup::hitTest(display::Point local, bool isForTouch) {
    if (auto* hit = Group::hitTest(local, isForTouch))
        return hit;
    // The finger may take hold of the list between its rows too.
    const bool isReachable = !isForTouch || (visible() && touchable());
    return isReachable && window().contains(local) ? this : nullptr;
}

} // namespace toolkit
