#pragma once

#include "toolkit/component/groups/Group.h"
#include "toolkit/component/groups/HorizontalLayout.h"

namespace toolkit {

/// A row, with a gap between its children.
class HorizontalGroup : public Group {
public:
    double gap() const { return row().gap; }
    void setGap(double gap) { row().gap = gap, layoutChanged(); }

protected:
    explicit HorizontalGroup(double gap = 0, VerticalAlign align = VerticalAlign::TOP)
        : Group(std::make_unique<HorizontalLayout>()) {
        row().gap = gap;
        row().vAlign = align;
    }

private:
    HorizontalLayout& row() const { return static_cast<HorizontalLayout&>(layout()); }
};

} // namespace toolkit
