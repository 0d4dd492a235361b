#pragma once

#include "toolkit/component/groups/Group.h"
#include "toolkit/component/groups/VerticalLayout.h"

namespace toolkit {

/// A column, with a gap between its children.
class VerticalGroup : public Group {
public:
    double gap() const { return column().gap; }
    void setGap(double gap) { column().gap = gap, layoutChanged(); }

protected:
    explicit VerticalGroup(double gap = 0, HorizontalAlign align = HorizontalAlign::LEFT)
        : Group(std::make_unique<VerticalLayout>()) {
        column().gap = gap;
        column().hAlign = align;
    }

private:
    VerticalLayout& column() const { return static_cast<VerticalLayout&>(layout()); }
};

} // namespace toolkit
