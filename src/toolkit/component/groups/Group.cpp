#include "toolkit/component/groups/Group.h"

#include "corelib/Logger.h"
#include "display/Image.h"

#include <algorithm>

namespace toolkit {

namespace {

constexpr uint32_t OVERLAY_COLOR = 0xFF00FF;
constexpr int OVERLAY_SHOW_FRAMES = 10;

} // namespace

bool Group::showDebugLog = false;
bool Group::showDebugOverlay = false;

void Group::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    _padding.setUpdateCallback([this] { layoutChanged(); });
}

void Group::layoutChanged() {
    _needUpdateSize = _areParentsTold = true;
    changed();
    if (sizeInited() && (widthType() == SizeType::WRAP || heightType() == SizeType::WRAP))
        notifySizeChanged();
}

void Group::handleChildSizeChanged() {
    if (!_areParentsTold)
        layoutChanged();
}

void Group::setHAlign(HorizontalAlign align) {
    _layout->hAlign = align;
    _needUpdateSize = true;
    changed();
}

void Group::setVAlign(VerticalAlign align) {
    _layout->vAlign = align;
    _needUpdateSize = true;
    changed();
}

void Group::setPixelPerfect(bool isPixelPerfect) {
    _layout->pixelPerfect = isPixelPerfect;
    layoutChanged();
}

void Group::setIgnoreInvisible(bool isIgnoring) {
    _layout->ignoreInvisible = isIgnoring;
    layoutChanged();
}

void Group::addChildAt(std::shared_ptr<display::DisplayObject> child, int index) {
    SmartDisplayObjectContainer::addChildAt(std::move(child), index);
    layoutChanged();
}

std::shared_ptr<display::DisplayObject> Group::removeChildAt(int index, bool isDisposed) {
    auto child = SmartDisplayObjectContainer::removeChildAt(index, isDisposed);
    layoutChanged();
    return child;
}

void Group::setChildIndex(const display::DisplayObject& child, int index) {
    SmartDisplayObjectContainer::setChildIndex(child, index);
    layoutChanged();
}

void Group::hideChildren(const display::Rectangle& seen) {
    if (_layout->ignoreInvisible)
        return;
    for (const auto& child : children())
        if (auto* part = of(child.get()))
            part->setVisibleWithoutEvent(child->x() < seen.right() && child->x() + child->width() > seen.x &&
                                         child->y() < seen.bottom() && child->y() + child->height() > seen.y);
}

void Group::addOrRemoveItems(const std::function<std::shared_ptr<display::DisplayObject>()>& factory, int count) {
    while (childCount() > std::max(count, 0))
        removeChildAt(childCount() - 1, true);
    while (childCount() < count)
        addChild(factory());
}

void Group::prerender() {
    if (isDisposed())
        return;
    if (_needUpdateSize) {
        if (showDebugLog)
            corelib::Logger::logInfo(this, "Updating group size...");
        updateSize();
        // What learned its height only from the width it got, such as a text with broken lines, moves the rest once
        // more.
        if (_needUpdateSize)
            updateSize();
        _overlayVisibleFrames = showDebugOverlay ? OVERLAY_SHOW_FRAMES : 0;
    } else if (_overlayVisibleFrames > 0) {
        --_overlayVisibleFrames;
        changed(); // Frames go on until it is gone.
    }
    SmartDisplayObjectContainer::prerender();
}

void Group::render(display::Painter& painter) {
    SmartDisplayObjectContainer::render(painter);
    if (_overlayVisibleFrames == 0 || !showDebugOverlay)
        return;
    const auto side = [](double length) { return length < 1 ? 2 : std::trunc(length); };
    platform::create<display::Quad>(side(width() / scaleX()), side(height() / scaleY()), OVERLAY_COLOR)
        ->render(painter);
}

void Group::setDebugBgColor(uint32_t argb) {
    if (_debugBg)
        std::exchange(_debugBg, nullptr)->dispose();
    if (argb == 0)
        return;
    _debugBg = platform::create<display::Quad>(1, 1, argb & 0xFFFFFF);
    _debugBg->setAlpha((argb >> 24) / 255.0);
    addChildAt(_debugBg, 0);
}

void Group::removeAllChildren(bool isDisposed) {
    while (childCount() > (_debugBg ? 1 : 0))
        removeChildAt(childCount() - 1, isDisposed);
}

void Group::updateWrapSize() {
    SmartDisplayObjectContainer::updateWrapSize();
    _layout->calculateWrapSizes(*this);
    setOriginalSize(_layout->width(), _layout->height());
    IDisplayObject::updateWrapSize();
}

void Group::updateFillSize() {
    _needUpdateSize = _areParentsTold = false; // Before the children: they may have news.
    SmartDisplayObjectContainer::updateFillSize();
    _layout->updateChildrenPositions(*this);
    if (_debugBg) {
        _debugBg->setWidth(std::max(width() / scaleX(), 1.0));
        _debugBg->setHeight(std::max(height() / scaleY(), 1.0));
    }
}

} // namespace toolkit
