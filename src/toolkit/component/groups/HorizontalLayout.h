#pragma once

#include "toolkit/component/groups/BaseLayout.h"

namespace toolkit {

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

} // namespace toolkit
