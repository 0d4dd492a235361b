#pragma once

#include "game/screens/BaseScreen.h"

namespace game::screens {

class TimerChestsContainer;

/// The home of the player, from which everything else is reached. It lies at the bottom of all screens.
class MainScreen : public BaseScreen {
public:
    void prepareForShow() override;

protected:
    MainScreen();
    void createChildren() override;

private:
    std::shared_ptr<TimerChestsContainer> _timerChests;
};

} // namespace game::screens
