#pragma once

#include "display/Container.h"
#include "toolkit/display/IDisplayObject.h"

namespace toolkit {

class Group;

/// Measures and places the children of a group. Only views of the toolkit count, and of these, unless told otherwise,
/// only the visible ones.
class BaseLayout {
public:
    virtual ~BaseLayout() = default;

    HorizontalAlign hAlign = HorizontalAlign::LEFT; ///< For children without gravity.
    VerticalAlign vAlign = VerticalAlign::TOP;
    bool pixelPerfect = true; ///< Places are cut to whole pixels.
    bool ignoreInvisible = true;

    /// The size of the content with the paddings, as last measured.
    double width() const { return _width; }
    double height() const { return _height; }

    virtual void calculateWrapSizes(const Group& group) = 0;
    virtual void updateChildrenPositions(Group& group) = 0;
    virtual double getFillWidthPerChild(double contentWidth) const { return contentWidth; }
    virtual double getFillHeightPerChild(double contentHeight) const { return contentHeight; }

protected:
    double round(double place) const { return pixelPerfect ? std::trunc(place) : place; }
    double getX(double contentWidth, const IDisplayObject& child) const;
    double getY(double contentHeight, const IDisplayObject& child) const;

    /// A child with its margins, as the group sees it.
    static double outerWidth(const IDisplayObject& child) { return child.view().width() + child.margin().horizontal(); }
    static double outerHeight(const IDisplayObject& child) { return child.view().height() + child.margin().vertical(); }

    /// Calls for each child that counts, in their order.
    template <class Function>
    void forEachChild(const display::Container& group, Function function) const {
        for (const auto& child : group.children())
            if (auto* part = IDisplayObject::of(child.get()); part && (child->visible() || !ignoreInvisible))
                function(*part);
    }

    double _width = UNSET;
    double _height = UNSET;
};

} // namespace toolkit
