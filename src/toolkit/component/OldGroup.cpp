#include "toolkit/component/OldGroup.h"

#include "platform/Numbers.h"

#include <algorithm>

namespace toolkit {

using platform::toInt;

void OldGroup::addChildAt(std::shared_ptr<display::DisplayObject> child, int index) {
    SmartDisplayObjectContainer::addChildAt(std::move(child), index);
    invalidateDisplayList();
    notifySizeChanged();
}

std::shared_ptr<display::DisplayObject> OldGroup::removeChildAt(int index, bool isDisposed) {
    auto child = SmartDisplayObjectContainer::removeChildAt(index, isDisposed);
    invalidateDisplayList();
    notifySizeChanged();
    return child;
}

void OldGroup::invalidateDisplayList() {
    const bool isRow = _direction == Direction::ROW;
    const auto thicknessOf = [&](const display::DisplayObject& child) {
        return toInt(isRow ? child.height() : child.width());
    };
    int thickest = 0;
    for (const auto& child : children())
        thickest = std::max(thickest, thicknessOf(*child));
    const int thickness = _thickness == 0 ? thickest : _thickness;

    int end = 0;
    for (const auto& child : children()) {
        const int start = end + (child == children().front() ? 0 : _gap);
        const int across = toInt((thickness - thicknessOf(*child)) * _alignment);
        child->setPosition(isRow ? start : across, isRow ? across : start);
        end = toInt(start + (isRow ? child->width() : child->height()));
    }

    const Size size{double(isRow ? end : thickness), double(isRow ? thickness : end)};
    if (sizeInited()) {
        setFinalWidth(size.width);
        setFinalHeight(size.height);
    } else {
        setOriginalSize(size.width, size.height);
    }
    centerInParent();
}

void OldGroup::setHorizontalCenter(int offset) {
    _horizontalCenter = offset;
    followParent();
}

void OldGroup::setVerticalCenter(int offset) {
    _verticalCenter = offset;
    followParent();
}

void OldGroup::followParent() {
    for (const auto type : {ADDED, ADDED_TO_STAGE})
        addEventListener(type, {this, &OldGroup::centerInParent});
    invalidateDisplayList();
}

void OldGroup::centerInParent() {
    if (!parent())
        return;
    if (_horizontalCenter)
        setX(toInt((parent()->width() - width()) * 0.5 + *_horizontalCenter));
    if (_verticalCenter)
        setY(toInt((parent()->height() - height()) * 0.5 + *_verticalCenter));
}

} // namespace toolkit
