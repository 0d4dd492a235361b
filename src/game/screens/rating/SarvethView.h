#pragma once

#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// The highest league, at the head of the ladder.
class SarvethView : public toolkit::VerticalGroup {
public:
    static constexpr double HEIGHT = 520;

protected:
    SarvethView() : VerticalGroup(10, toolkit::HorizontalAlign::CENTER) {}
    void createChildren() override;
    void initInstance() override;
};

} // namespace game::screens
