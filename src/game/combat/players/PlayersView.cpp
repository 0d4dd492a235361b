#include "game/combat/players/PlayersView.h"

namespace game::combat {

using toolkit::Anchor;

namespace {

constexpr double EDGE_TO_PLAYER = 90;

} // namespace

void PlayersView::createChildren() {
    SimpleGroup::createChildren();
    fill();
    setRenderByLayersEnabled(true);
    _leftPlayer = add<PlayerView>(true);
    _leftPlayer->place(Anchor::TOP_LEFT, {.left = EDGE_TO_PLAYER});
    _rightPlayer = add<PlayerView>(false);
    _rightPlayer->place(Anchor::TOP_RIGHT, {.right = EDGE_TO_PLAYER});
}

void PlayersView::startGame(
    const std::shared_ptr<CombatGameModel>& gameModel, const std::shared_ptr<AnimationsController>& animations) {
    _leftPlayer->startGame(gameModel, animations);
    _rightPlayer->startGame(gameModel, animations);
}

void PlayersView::endGame(bool isOpponentDead, platform::Callback<void()> completeHandler) {
    const auto& loser = isOpponentDead ? _rightPlayer : _leftPlayer;
    const auto& winner = isOpponentDead ? _leftPlayer : _rightPlayer;
    winner->endGame(false);
    loser->endGame(true, std::move(completeHandler));
}

} // namespace game::combat
