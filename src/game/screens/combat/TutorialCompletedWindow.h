#pragma once

#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::screens {

/// The player has learned the game and may meet others.
class TutorialCompletedWindow : public ui::LayoutPopupContainer {
protected:
    TutorialCompletedWindow();
    void createChildren() override;

private:
    void goToArena();
};

} // namespace game::screens
