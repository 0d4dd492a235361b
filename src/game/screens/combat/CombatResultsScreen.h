#pragma once

#include "game/combat/model/CombatScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/text/GameTextField.h"

namespace game::screens {

/// Victory or defeat, and what it brings. A tap anywhere leads on.
class CombatResultsScreen : public BaseScreen {
public:
    using Params = combat::CombatResultsScreenParams;

    void applyParams(std::shared_ptr<managers::BaseScreenParams> params) override;
    void show(platform::Callback<void()> callback) override;

protected:
    CombatResultsScreen();
    void createChildren() override;
    virtual void goOn();

private:
    bool _isWon = false;
    std::shared_ptr<ui::GameTextField> _title;
};

} // namespace game::screens
