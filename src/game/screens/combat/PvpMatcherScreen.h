#pragma once

#include "game/screens/BaseScreen.h"
#include "game/ui/text/GameTextField.h"

namespace game::screens {

/// What the player sees while an opponent is being found. It shows the state of the combat and drives nothing by
/// itself.
class PvpMatcherScreen : public BaseScreen {
public:
    void prepareForShow() override;
    bool handleBackButton() override;

protected:
    PvpMatcherScreen();
    void createChildren() override;
    void destroy() override;

private:
    void showState();
    void updateTimer();

    std::shared_ptr<ui::GameTextField> _timer;
    std::shared_ptr<ui::GameTextField> _message;
};

} // namespace game::screens
