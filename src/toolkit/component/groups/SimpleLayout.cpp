#include "toolkit/component/groups/SimpleLayout.h"

#include "toolkit/component/groups/Group.h"

namespace toolkit {

void SimpleLayout::updateChildrenPositions(Group& group) {
    const Borders& padding = group.padding();
    const double contentWidth = group.width() / group.scaleX() - padding.horizontal();
    const double contentHeight = group.height() / group.scaleY() - padding.vertical();
    forEachChild(group, [&](IDisplayObject& child) {
        child.view().setPosition(
            round(padding.left() + getX(contentWidth, child)), round(padding.top() + getY(contentHeight, child)));
    });
}

} // namespace toolkit
