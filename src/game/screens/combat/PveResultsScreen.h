#pragma once

#include "game/screens/combat/CombatResultsScreen.h"

namespace game::screens {

/// After a combat of the campaign: on to the next, or once more into the lost one.
class PveResultsScreen : public BaseResultsScreen {
public:
    static constexpr const char* NAME = ScreenNames::PVE_RESULTS;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    PveResultsScreen() { header.needBackButton = true; }
    void goOn() override;

private:
    void showNext();
    void startCombat(int combatId);

    int _pveCombatId = 0;
};

} // namespace game::screens
