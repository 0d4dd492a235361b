#include "toolkit/component/groups/GravityLayout.h"

#include "toolkit/component/groups/Group.h"

#include <algorithm>

namespace toolkit {

void GravityLayout::calculateWrapSizes(const Group& group) {
    _width = _height = 0;
    forEachChild(group, [this](const IDisplayObject& child) {
        if (child.widthType() != SizeType::FILL)
            _width = std::max(_width, outerWidth(child));
        if (child.heightType() != SizeType::FILL)
            _height = std::max(_height, outerHeight(child));
    });
    _width += group.padding().horizontal();
    _height += group.padding().vertical();
}

void GravityLayout::updateChildrenPositions(Group& group) {
    const Borders& padding = group.padding();
    const double contentWidth = group.width() - padding.horizontal();
    const double contentHeight = group.height() - padding.vertical();
    forEachChild(group, [&](IDisplayObject& child) {
        // A child without gravity keeps its own place, counted from the group's edge.
        auto& view = child.view();
        view.setPosition(child.horizontalGravity() == HorizontalAlign::NONE
                             ? round(view.x())
                             : padding.left() + getX(contentWidth, child),
            child.verticalGravity() == VerticalAlign::NONE ? round(view.y())
                                                           : padding.top() + getY(contentHeight, child));
    });
}

} // namespace toolkit
