#pragma once

#include "toolkit/component/OldGroup.h"

namespace toolkit {

/// The older row.
class HGroup : public OldGroup {
public:
    void setVerticalAlign(VerticalAlign align) {
        setAlignment(align == VerticalAlign::CENTER ? 0.5 : align == VerticalAlign::BOTTOM ? 1 : 0);
    }
    /// 0: that of its highest child.
    void setHeight(double height) override { setThickness(int(height)); }

protected:
    HGroup() : OldGroup(Direction::ROW) {}
};

} // namespace toolkit
