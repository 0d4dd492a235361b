#pragma once

#include "toolkit/component/OldGroup.h"

namespace toolkit {

/// The older column.
class VGroup : public OldGroup {
public:
    void setHorizontalAlign(HorizontalAlign align) {
        setAlignment(align == HorizontalAlign::CENTER ? 0.5 : align == HorizontalAlign::RIGHT ? 1 : 0);
    }
    /// 0: that of its widest child.
    void setWidth(double width) override { setThickness(int(width)); }

protected:
    VGroup() : OldGroup(Direction::COLUMN) {}
};

} // namespace toolkit
