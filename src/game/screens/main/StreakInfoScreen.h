#pragma once

#include "game/screens/BaseScreen.h"

namespace game::screens {

/// What each win in a row is worth in the player's league, and how far he has come.
class StreakInfoScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::STREAK_INFO;

protected:
    StreakInfoScreen();
    void createChildren() override;

private:
    void addSteps(toolkit::Group& row);
};

} // namespace game::screens
