#pragma once

#include "toolkit/component/groups/BaseLayout.h"

namespace toolkit {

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
