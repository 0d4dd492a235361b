#pragma once

#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/tooltip/ITooltip.h"

namespace game::ui {

/// The base of the game's tooltips: a frame that stands beside what it explains. Each is made for one showing, given
/// its data once and placed once.
class BaseTooltip : public toolkit::SimpleGroup, public toolkit::ITooltip {
public:
    /// Above its target if there is room, else below, else beside it; always on the stage.
    void setTargetPosition(const display::Rectangle& target) override;

protected:
    BaseTooltip() = default;
    void createChildren() override;

    /// What it says.
    const std::shared_ptr<toolkit::SimpleGroup>& content() const { return _content; }

private:
    std::shared_ptr<toolkit::SimpleGroup> _content;
};

} // namespace game::ui
