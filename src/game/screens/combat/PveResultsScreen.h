#pragma once

#include "game/core/InputLock.h"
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
    core::InputLock _inputLock; ///< Until the next combat is there.
};

} // namespace game::screens
