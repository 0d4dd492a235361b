#include "toolkit/component/groups/BaseLayout.h"

namespace toolkit {

double BaseLayout::getX(double contentWidth, const IDisplayObject& child) const {
    const HorizontalAlign align =
        child.horizontalGravity() == HorizontalAlign::NONE ? hAlign : child.horizontalGravity();
    switch (align) {
    case HorizontalAlign::LEFT:
        return round(child.margin().left());
    case HorizontalAlign::CENTER:
        return round((contentWidth - outerWidth(child)) / 2 + child.margin().left());
    case HorizontalAlign::RIGHT:
        return round(contentWidth - child.view().width() - child.margin().right());
    case HorizontalAlign::NONE:
        break;
    }
    return 0;
}

double BaseLayout::getY(double contentHeight, const IDisplayObject& child) const {
    const VerticalAlign align = child.verticalGravity() == VerticalAlign::NONE ? vAlign : child.verticalGravity();
    switch (align) {
    case VerticalAlign::TOP:
        return round(child.margin().top());
    case VerticalAlign::CENTER:
        return round((contentHeight - outerHeight(child)) / 2 + child.margin().top());
    case VerticalAlign::BOTTOM:
        return round(contentHeight - child.view().height() - child.margin().bottom());
    case VerticalAlign::NONE:
        break;
    }
    return 0;
}

} // namespace toolkit
