#pragma once

#include "game/screens/BaseScreen.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/text/GameTextInput.h"

namespace game::screens {

/// Asks a developer who plays: the game runs on no platform that would know. Only a login or a new account leads on.
class DevEnterScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::DEV_ENTER;

protected:
    DevEnterScreen();
    void createChildren() override;

private:
    void addButton(toolkit::Group& column, const char* text, void (DevEnterScreen::*handler)());
    void login();
    void registerAnew();
    void resetTuid();

    std::shared_ptr<ui::GameTextInput> _deviceKeyInput;
    std::shared_ptr<ui::GameTextField> _tuidField;
};

} // namespace game::screens
