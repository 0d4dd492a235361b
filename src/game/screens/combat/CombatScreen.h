#pragma once

#include "game/combat/CombatView.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/buttons/GreenButton.h"

namespace game::screens {

class CombatHelp;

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
    void openHelp();
    void updateHelp();

    std::shared_ptr<ui::GreenButton> _helpButton;
    std::weak_ptr<CombatHelp> _help;
    bool _wasLeft = false;
};

} // namespace game::screens
