#pragma once

#include "game/screens/BaseScreen.h"

namespace game::screens {

/// The home of the player, from which everything else is reached. It lies at the bottom of all screens.
class MainScreen : public BaseScreen {
protected:
    MainScreen();
    void createChildren() override;
};

} // namespace game::screens
