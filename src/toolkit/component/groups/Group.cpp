#include "toolkit/component/groups/Group.h"

#include <algorithm>

namespace toolkit {

void Group::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    _padding.setUpdateCallback([this] { layoutChanged(); });
}

void Group::layoutChanged() {
    _needUpdateSize = true;
    changed();
    if (sizeInited() && (widthType() == SizeType::WRAP || heightType() == SizeType::WRAP))
        notifySizeChanged();
}

void Group::handleChildSizeChanged() {
    if (!_needUpdateSize)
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
    if (_needUpdateSize)
        updateSize();
    // What learned its height only from the width it got, such as a text with broken lines, moves the rest once more.
    if (_needUpdateSize)
        updateSize();
    SmartDisplayObjectContainer::prerender();
}

void Group::updateWrapSize() {
    SmartDisplayObjectContainer::updateWrapSize();
    _layout->calculateWrapSizes(*this);
    setOriginalSize(_layout->width(), _layout->height());
    IDisplayObject::updateWrapSize();
}

void Group::updateFillSize() {
    _needUpdateSize = false; // Before the children: they may have news.
    SmartDisplayObjectContainer::updateFillSize();
    _layout->updateChildrenPositions(*this);
}

} // namespace toolkit
