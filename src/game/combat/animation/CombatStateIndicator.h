#pragma once

#include "game/animation/AnimationManager.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// The sign above the field that tells whose turn it is. Hangs below its origin and takes no room.
class CombatStateIndicator : public toolkit::SmartDisplayObjectContainer {
public:
    static constexpr const char* LEFT_PLAYER_TURN = "you";
    static constexpr const char* RIGHT_PLAYER_TURN = "enemy";

    /// The old sign goes, the new one comes and stays.
    void changeState(const std::string& stateName);
    /// Plays the present one again: the player touches what isn't his.
    void highlightCurrentState();
    void hide();

protected:
    CombatStateIndicator() = default;
    void initInstance() override;
    void destroy() override;

private:
    void play(std::string stateName);
    void applyAnimation(const animation::AnimationPtr& animation);
    void playStep();
    void handleStepCompleted();

    animation::AnimationPtr _animation;
    std::string _state;   ///< Whose sign is to be seen; empty: none.
    std::string _leaving; ///< Whose sign still goes.
    std::string _suffix;  ///< The step that is played.
};

} // namespace game::combat
