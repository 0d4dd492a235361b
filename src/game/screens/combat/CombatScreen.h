#pragma once

#include "game/combat/CombatView.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/buttons/GreenButton.h"

namespace game::screens {

/// The frame of every duel. It begins and ends nothing: who leads the combat opens and closes it.
class CombatScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::COMBAT;

    void prepareForShow() override;
    void hide(platform::Callback<void()> callback) override;

protected:
    CombatScreen();
    void createChildren() override;

private:
    void updateHelpButton();

    std::shared_ptr<ui::GreenButton> _helpButton;
    bool _wasLeft = false;
};

} // namespace game::screens
