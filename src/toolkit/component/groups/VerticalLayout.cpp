#include "toolkit/component/groups/VerticalLayout.h"

#include "toolkit/component/groups/Group.h"

#include <algorithm>

namespace toolkit {

void VerticalLayout::calculateWrapSizes(const Group& group) {
    _childrenWithFillHeight = 0;
    _verticalPadding = group.padding().vertical();
    _width = 0;
    double sum = 0;
    int count = 0;
    forEachChild(group, [&](const IDisplayObject& child) {
        ++count;
        if (child.heightType() == SizeType::FILL)
            ++_childrenWithFillHeight;
        else
            sum += outerHeight(child);
        if (child.widthType() != SizeType::FILL)
            _width = std::max(_width, outerWidth(child));
    });
    _height = sum + gap * std::max(0, count - 1) + _verticalPadding;
    _width += group.padding().horizontal();
}

double VerticalLayout::getFillHeightPerChild(double contentHeight) const {
    return _childrenWithFillHeight == 0
               ? contentHeight
               : std::max(0.0, (contentHeight - _height + _verticalPadding) / _childrenWithFillHeight);
}

void VerticalLayout::updateChildrenPositions(Group& group) {
    const Borders& padding = group.padding();
    const double contentWidth = group.width() - padding.horizontal(); // As the parent sees it, unlike the height.
    const double free = group.height() / group.scaleY() - _height;
    const double offset = vAlign == VerticalAlign::CENTER ? free / 2 : vAlign == VerticalAlign::BOTTOM ? free : 0;
    double cursor = std::trunc(offset) + padding.top();
    forEachChild(group, [&](IDisplayObject& child) {
        child.view().setPosition(
            round(padding.left() + getX(contentWidth, child)), round(cursor + child.margin().top()));
        cursor += outerHeight(child) + gap;
    });
}

} // namespace toolkit
