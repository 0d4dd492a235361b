#pragma once

#include "game/screens/settings/SettingsPage.h"
#include "game/ui/buttons/GreenButton.h"

namespace game::screens {

/// Music and sounds, on and off.
class SettingsMainPage : public SettingsPage {
protected:
    SettingsMainPage() : SettingsPage("settings.main.title", "settings.emblem.main") {}
    void createChildren() override;

private:
    void toggleMusic();
    void toggleSound();
    void showIcons();

    std::shared_ptr<ui::GreenButton> _musicButton;
    std::shared_ptr<ui::GreenButton> _soundButton;
};

} // namespace game::screens
