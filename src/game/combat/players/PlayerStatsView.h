#pragma once

#include "game/combat/players/PlayerStatValueView.h"

namespace game::combat {

class CombatGameModel;

/// Attack, healing and will of a player, below his feet.
class PlayerStatsView : public toolkit::HorizontalGroup {
public:
    void startGame(const std::shared_ptr<CombatGameModel>& gameModel);
    /// Null for all but these three.
    std::shared_ptr<PlayerStatValueView> getViewByUserSkill(int skillId) const;

protected:
    explicit PlayerStatsView(bool leftPlayerAlign);
    void initInstance() override;
    void createChildren() override;
    void destroy() override;

private:
    void showValues();

    bool _isLeft;
    std::shared_ptr<CombatGameModel> _model;
    std::vector<std::shared_ptr<PlayerStatValueView>> _statViews;
};

} // namespace game::combat
