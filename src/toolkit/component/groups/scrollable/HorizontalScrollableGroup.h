#pragma once

#include "toolkit/component/groups/scrollable/BaseScrollableGroup.h"

namespace toolkit {

/// A strip that the player drags sideways: `strip->addContentObject(row)`.
class HorizontalScrollableGroup : public BaseScrollableGroup {
protected:
    HorizontalScrollableGroup() : BaseScrollableGroup(ScrollAxis::HORIZONTAL) {}
};

} // namespace toolkit
