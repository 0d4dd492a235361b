#pragma once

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

    /// Calls for each child that counts, in their order.
    template <class Function>
    void forEachChild(const Group& group, Function function) const;

    double _width = UNSET;
    double _height = UNSET;
};

/// Children lie on top of each other, each where its gravity puts it; those without gravity stay where they are.
class GravityLayout : public BaseLayout {
public:
    void calculateWrapSizes(const Group& group) override;
    void updateChildrenPositions(Group& group) override;
};

/// Children lie on top of each other, each where its gravity or the layout's alignment puts it.
class SimpleLayout : public GravityLayout {
public:
    void updateChildrenPositions(Group& group) override;
};

/// One row.
class HorizontalLayout : public BaseLayout {
public:
    double gap = 0;

    void calculateWrapSizes(const Group& group) override;
    void updateChildrenPositions(Group& group) override;
    double getFillWidthPerChild(double contentWidth) const override;

private:
    int _childrenWithFillWidth = 0;
    double _horizontalPadding = 0;
};

/// One column.
class VerticalLayout : public BaseLayout {
public:
    double gap = 0;

    void calculateWrapSizes(const Group& group) override;
    void updateChildrenPositions(Group& group) override;
    double getFillHeightPerChild(double contentHeight) const override;

private:
    int _childrenWithFillHeight = 0;
    double _verticalPadding = 0;
};

} // namespace toolkit
