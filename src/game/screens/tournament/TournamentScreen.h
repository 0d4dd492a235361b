#pragma once

#include "game/screens/ScreenWithTabs.h"

namespace game::screens {

struct TournamentScreenTabs {
    static constexpr const char* TOP = "top";
    static constexpr const char* REWARDS = "rewards";
    static constexpr const char* RULES = "rules";
    static constexpr const char* SHOP = "shop";
};

/// All about the tournament: who leads, what can be won, how it goes, and what its prizes can buy.
class TournamentScreen : public ScreenWithTabs {
public:
    static constexpr const char* NAME = ScreenNames::TOURNAMENT;

    void prepareForShow() override;
    bool admits(navigation::PopupWindowTypes type) const override;

protected:
    TournamentScreen();
    void createChildren() override;
    void initInstance() override;

private:
    void handleInfo();
};

} // namespace game::screens
