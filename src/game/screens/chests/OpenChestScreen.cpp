#include "game/screens/chests/OpenChestScreen.h"

#include "game/navigation/ScreenManager.h"
#include "game/screens/chests/ChestClosedState.h"
#include "game/screens/chests/ChestOpeningRollRewardsState.h"
#include "game/screens/chests/ChestOpeningState.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using navigation::ScreenManager;
using platform::create;
using ui::HeaderCounterTypes;

OpenChestScreen::OpenChestScreen() {
    setBackground("world.bg.blur");
    setShaded();
    header.counterTypes = {HeaderCounterTypes::PET_FOOD, HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    header.titleKey = "screen.open_chest.title";
}

void OpenChestScreen::destroy() {
    if (_openingState)
        _openingState->dispose(); // It may have waited for its pictures.
    BaseScreen::destroy();
}

/// Also with the next chest, when one follows the other.
void OpenChestScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    removeAllChildren(true);
    _openingState.reset();
    _isOpening = false;
    _waiting.end();
    _params = std::dynamic_pointer_cast<const Params>(params);
    if (!_params)
        return;
    _closedState = add<ChestClosedState>(_params);
    _closedState->opened = {this, &OpenChestScreen::handleOpened};
    _closedState->hidden = {this, &OpenChestScreen::handleHidden};
    _closedState->finished = {this, &OpenChestScreen::close};
}

void OpenChestScreen::show(platform::Callback<void()> callback) {
    BaseScreen::show(std::move(callback));
    if (_isOpening)
        ScreenManager::getInstance().setBackButtonVisible(false);
}

void OpenChestScreen::completeShow() {
    BaseScreen::completeShow();
    if (_closedState && _closedState->isOpened()) // While the player was elsewhere.
        handleHidden();
}

void OpenChestScreen::handleOpened(
    const std::vector<proto::common::RefundedReward>& rewards, const std::map<int, int>& quantitiesByArtikulId) {
    const auto& chest = _params->itemData;
    const platform::Callback<void()> closeScreen(this, &OpenChestScreen::close);
    if (chest->artikulDic()->container().roll_rewards_size() > 0)
        _openingState = create<ChestOpeningRollRewardsState>(chest, closeScreen);
    else
        _openingState = create<ChestOpeningState>(chest, closeScreen);
    if (!_openingState->parseRewards(rewards, quantitiesByArtikulId))
        _openingState.reset();
}

void OpenChestScreen::handleHidden() {
    if (!stage())
        return;           // Until the player comes back.
    if (!_openingState) { // It was empty.
        close();
        return;
    }
    _isOpening = true;
    ScreenManager::getInstance().setBackButtonVisible(false);
    if (_openingState->isReadyToShow()) {
        showRewards();
        return;
    }
    _openingState->addEventListener(EVENT_READY, {this, &OpenChestScreen::showRewards});
    _waiting.beginForFiles({this, &OpenChestScreen::showRewards});
}

void OpenChestScreen::showRewards() {
    _openingState->removeEventListener(EVENT_READY, {this, &OpenChestScreen::showRewards});
    _waiting.end();
    if (!stage())
        return;
    std::exchange(_closedState, nullptr)->removeFromParent(true);
    addChild(_openingState);
    _openingState->startShowingRewards();
}

} // namespace game::screens
