#include "game/screens/combat/CombatResultsScreen.h"

#include "game/audio/MusicManager.h"
#include "game/audio/SoundsManager.h"
#include "game/data/RewardsUtils.h"
#include "game/managers/ScreenManager.h"
#include "game/ui/resources/ResourcesView.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using data::RewardsUtils;
using managers::ScreenManager;
using toolkit::Anchor;
using ui::BitmapTextFormats;
using ui::GameTextField;

BaseResultsScreen::BaseResultsScreen() {
    header.needBackButton = false;
    header.needHeaderBg = false;
    setBackground("leagues.bg_image");
}

void BaseResultsScreen::createChildren() {
    BaseScreen::createChildren();
    _title = add<ui::GameImage>();
    _title->place(Anchor::TOP, {.top = 120});

    const auto rewards = add<toolkit::VerticalGroup>(40, toolkit::HorizontalAlign::CENTER);
    rewards->place(Anchor::CENTER, {.top = 160});
    rewards->add<GameTextField>(BitmapTextFormats::MEDIUM_40_GRADIENT, "combat_results.rewards_title");
    _rewardsRow = rewards->add<toolkit::HorizontalGroup>(15, toolkit::VerticalAlign::CENTER);
    _rewards = rewards;

    _bottomText = add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "combat_results.touch_to_continue");
    _bottomText->place(Anchor::BOTTOM, {.bottom = 60});

    const auto anywhere = add<toolkit::ButtonComponent>();
    anywhere->fill();
    anywhere->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &BaseResultsScreen::goOn});
}

void BaseResultsScreen::applyParams(std::shared_ptr<managers::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    if (const auto* results = dynamic_cast<const Params*>(params.get()))
        _gameOver = results->gameOverData;
    _title->setTextureKey(_gameOver.won() ? "pve_results.win" : "pve_results.lose");
    showRewards();
}

void BaseResultsScreen::showRewards() {
    _rewardsRow->removeAllChildren(true);
    const auto resources = RewardsUtils::getResourcesData(_gameOver.rewards());
    if (!resources.isZero())
        _rewardsRow->add<ui::ResourcesView>(BitmapTextFormats::MEDIUM_50_WHITE)->setResources(resources);
    _rewards->setVisible(!_rewardsRow->children().empty());
}

void BaseResultsScreen::show(platform::Callback<void()> callback) {
    BaseScreen::show(std::move(callback));
    audio::MusicManager::getInstance().stopMusic();
    audio::SoundsManager::getInstance().playSoundEffect(_gameOver.won() ? "victory" : "lose");
}

void CombatResultsScreen::goOn() {
    ScreenManager::getInstance().closeScreenByName(screenName());
}

} // namespace game::screens
