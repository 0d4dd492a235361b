#pragma once

#include "game/combat/players/PlayerView.h"

namespace game::combat {

/// Both duellists: the player on the left, the opponent on the right.
class PlayersView : public toolkit::SimpleGroup {
public:
    const std::shared_ptr<PlayerView>& leftPlayer() const { return _leftPlayer; }
    const std::shared_ptr<PlayerView>& rightPlayer() const { return _rightPlayer; }

    void startGame(
        const std::shared_ptr<CombatGameModel>& gameModel, const std::shared_ptr<AnimationsController>& animations);
    /// The loser falls; the callback comes when that has been seen.
    void endGame(bool isOpponentDead, platform::Callback<void()> completeHandler);

protected:
    PlayersView() = default;
    void createChildren() override;

private:
    std::shared_ptr<PlayerView> _leftPlayer;
    std::shared_ptr<PlayerView> _rightPlayer;
};

} // namespace game::combat
