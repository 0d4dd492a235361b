#include "toolkit/component/groups/BaseLayout.h"

#include "toolkit/component/groups/Group.h"

#include <algorithm>

namespace toolkit {

namespace {

// A child as the group sees it.
double outerWidth(const IDisplayObject& child) {
    return child.view().width() + child.margin().horizontal();
}
double outerHeight(const IDisplayObject& child) {
    return child.view().height() + child.margin().vertical();
}

} // namespace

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

void SimpleLayout::updateChildrenPositions(Group& group) {
    const Borders& padding = group.padding();
    const double contentWidth = group.width() / group.scaleX() - padding.horizontal();
    const double contentHeight = group.height() / group.scaleY() - padding.vertical();
    forEachChild(group, [&](IDisplayObject& child) {
        child.view().setPosition(round(padding.left() + getX(contentWidth, child)),
                                 round(padding.top() + getY(contentHeight, child)));
    });
}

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
        child.view().setPosition(round(cursor + child.margin().left()),
                                 round(padding.top() + getY(contentHeight, child)));
        cursor += outerWidth(child) + gap;
    });
}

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
        child.view().setPosition(round(padding.left() + getX(contentWidth, child)),
                                 round(cursor + child.margin().top()));
        cursor += outerHeight(child) + gap;
    });
}

} // namespace toolkit
