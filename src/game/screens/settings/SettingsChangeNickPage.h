#pragma once

#include "display/FrameClock.h"
#include "game/core/Waiting.h"
#include "game/screens/settings/SettingsPage.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/text/GameTextInput.h"

namespace game::screens {

/// Another nick. The server is asked whether it can be had as soon as the player pauses.
class SettingsChangeNickPage : public SettingsPage {
protected:
    SettingsChangeNickPage() : SettingsPage("settings.change_nick.title", "settings.emblem.nick") {}
    void createChildren() override;
    void destroy() override;

private:
    void handleEdited();
    void checkNick();
    void handleRefused(const std::string& nick, int code);
    void refuse(const char* textKey);
    void accept(const std::string& nick);
    void apply();
    void complete();

    std::shared_ptr<ui::GameTextField> _errorField;
    std::shared_ptr<ui::GameTextInput> _nickInput;
    std::shared_ptr<ui::GreenPriceButton> _applyButton;
    display::Scheduled _check;
    core::Waiting _waiting;
};

} // namespace game::screens
