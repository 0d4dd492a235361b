#pragma once

#include "game/combat/players/LongEffectView.h"

namespace game::combat {

class AnimationsController;
class CombatGameModel;

/// The effects that lie on a player, the newest on top. What they look like on him is played by the animations
/// controller, as long as they are in this list.
class LongEffectsList : public toolkit::SmartDisplayObjectContainer {
public:
    void startGame(
        const std::shared_ptr<CombatGameModel>& gameModel, const std::shared_ptr<AnimationsController>& animations);

    /// Null when it is not shown.
    std::shared_ptr<LongEffectView> getLongEffectView(int longEffectId) const;
    /// Counted from 1 at the top; null when there is none.
    std::shared_ptr<LongEffectView> getLongEffectByPosition(int position) const;

protected:
    explicit LongEffectsList(bool leftPlayerAlign) : _isLeft(leftPlayerAlign) {}
    void initInstance() override;

private:
    using Effect = std::shared_ptr<const proto::combat::LongEffect>;

    void showFirstEffects();
    void handleAdded(const platform::Event& event);
    void handleRemoved(const platform::Event& event);
    void handleChanged(const platform::Event& event);
    void add(const Effect& effect, bool isOnTop);
    void remove(int longEffectId);
    void updatePositions();

    bool _isLeft;
    std::shared_ptr<CombatGameModel> _model;
    std::shared_ptr<AnimationsController> _animations;
    std::vector<std::shared_ptr<LongEffectView>> _views; ///< From the top.
};

} // namespace game::combat
