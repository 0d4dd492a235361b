#pragma once

#include "game/ui/windows/AnimatedWindowContainer.h"
#include "game/ui/windows/LayoutPopupContainer.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

/// A window that is one framed panel over the darkened game.
class FramedWindow : public LayoutPopupContainer {
protected:
    FramedWindow() { showBg = true; }
    void createChildren() override;
    void handleReadyForOpen() override;

    /// A column for what the window says.
    std::shared_ptr<toolkit::VerticalGroup> column;

private:
    std::shared_ptr<AnimatedWindowContainer> _frame;
};

} // namespace game::ui
