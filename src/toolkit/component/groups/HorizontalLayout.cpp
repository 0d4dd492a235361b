#include "toolkit/component/groups/HorizontalLayout.h"

#include "toolkit/component/groups/Group.h"

#include <algorithm>

namespace toolkit {

void HorizontalLayout::calculateWrapSizes(const Group& group) {
    _childrenWithFillWidth = 0;
    _horizontalPadding = group.padding().horizontal();
    _height = 0;
    double sum = 0;
    int count = 0;
    forEachChild(group, [&](const IDisplayObject& child) {
        ++count;
        if (child.widthType() == SizeType::FILL)
            ++_childrenWithFillWidth;
        else
            sum += outerWidth(child);
        if (child.heightType() != SizeType::FILL)
            _height = std::max(_height, outerHeight(child));
    });
    _width = sum + gap * std::max(0, count - 1) + _horizontalPadding;
    _height += group.padding().vertical();
}

double HorizontalLayout::getFillWidthPerChild(double contentWidth) const {
    return _childrenWithFillWidth == 0
               ? contentWidth
               : std::max(0.0, (contentWidth - _width + _horizontalPadding) / _childrenWithFillWidth);
}

void HorizontalLayout::updateChildrenPositions(Group& group) {
    const Borders& padding = group.padding();
    const double contentHeight = group.height() / group.scaleY() - padding.vertical();
    const double free = group.width() / group.scaleX() - _width;
    const double offset = hAlign == HorizontalAlign::CENTER ? free / 2 : hAlign == HorizontalAlign::RIGHT ? free : 0;
    double cursor = std::trunc(offset) + padding.left();
    forEachChild(group, [&](IDisplayObject& child) {
        child.view().setPosition(
            round(cursor + child.margin().left()), round(padding.top() + getY(contentHeight, child)));
        cursor += outerWidth(child) + gap;
    });
}

} // namespace toolkit
