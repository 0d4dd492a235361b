#pragma once

#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::screens {

/// What the duel's parts mean, in one picture. A tap anywhere closes it.
class CombatHelp : public ui::LayoutPopupContainer {
protected:
    CombatHelp() = default;
    void createChildren() override;
    void updateContentRect() override { _contentRect = display::Rectangle{}; }
};

} // namespace game::screens
