#include "game/screens/combat/CombatResultsScreen.h"

#include "game/audio/MusicManager.h"
#include "game/audio/SoundsManager.h"
#include "game/managers/ScreenManager.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::screens {

using toolkit::Anchor;
using ui::BitmapTextFormats;

CombatResultsScreen::CombatResultsScreen() {
    header.needBackButton = false;
    header.needHeaderBg = false;
    setBackground("leagues.bg_image");
}

void CombatResultsScreen::createChildren() {
    BaseScreen::createChildren();
    _title = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_60_GOLD);
    _title->place(Anchor::TOP, {.top = 200});
    add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "combat_results.touch_to_continue")
        ->place(Anchor::BOTTOM, {.bottom = 60});

    const auto anywhere = add<toolkit::ButtonComponent>();
    anywhere->fill();
    anywhere->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &CombatResultsScreen::goOn});
}

void CombatResultsScreen::applyParams(std::shared_ptr<managers::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    if (const auto* results = dynamic_cast<const Params*>(params.get()))
        _isWon = results->gameOverData.won();
    _title->setText(_isWon ? "Victory" : "Defeat");
}

void CombatResultsScreen::show(platform::Callback<void()> callback) {
    BaseScreen::show(std::move(callback));
    audio::MusicManager::getInstance().stopMusic();
    audio::SoundsManager::getInstance().playSoundEffect(_isWon ? "victory" : "lose");
}

void CombatResultsScreen::goOn() {
    managers::ScreenManager::getInstance().closeScreenByName(screenName());
}

} // namespace game::screens
