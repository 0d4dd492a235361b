#pragma once

#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::screens {

/// The player has learned the game and may meet others. It belongs to the introduction: other news come after it.
class TutorialCompletedWindow : public ui::LayoutPopupContainer {
protected:
    TutorialCompletedWindow();
    void createChildren() override;
    void initInstance() override;
    void handleClose() override;

private:
    void goHome();
};

} // namespace game::screens
