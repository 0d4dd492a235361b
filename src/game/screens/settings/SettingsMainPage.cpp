#include "game/screens/settings/SettingsMainPage.h"

#include "game/audio/AudioController.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using audio::AudioController;
using ui::GreenButton;

namespace {

constexpr double BUTTON_SCALE = 1.6;

} // namespace

void SettingsMainPage::createChildren() {
    SettingsPage::createChildren();
    const auto row = column->add<toolkit::HorizontalGroup>(40);
    _musicButton = row->add<GreenButton>();
    _musicButton->addEventListener(GreenButton::TRIGGERED, {this, &SettingsMainPage::toggleMusic});
    _soundButton = row->add<GreenButton>();
    _soundButton->addEventListener(GreenButton::TRIGGERED, {this, &SettingsMainPage::toggleSound});
    for (const auto& button : {_musicButton, _soundButton})
        button->setScale(BUTTON_SCALE);
    showIcons();
}

void SettingsMainPage::toggleMusic() {
    AudioController::setMusicEnabled(!AudioController::getMusicEnabled());
    showIcons();
}

void SettingsMainPage::toggleSound() {
    AudioController::setSoundEnabled(!AudioController::getSoundEnabled());
    showIcons();
}

void SettingsMainPage::showIcons() {
    _musicButton->setIconTextureKey(AudioController::getMusicEnabled() ? "settings.music.on" : "settings.music.off");
    _soundButton->setIconTextureKey(AudioController::getSoundEnabled() ? "settings.sound.on" : "settings.sound.off");
}

} // namespace game::screens
