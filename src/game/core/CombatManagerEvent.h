#pragma once

#include "platform/Events.h"

namespace game::core {

/// What the duel tells the rest of the game. It stands here since managers below the duel want to hear it too.
struct CombatManagerEvent {
    /// The server has decided; the end is still to be shown. With its `proto::combat::GameOverEvent`.
    static constexpr std::string_view GAME_OVER = "gameOver";
    /// The player is in no duel any more and looks for none.
    static constexpr std::string_view RETURN_FROM_COMBAT = "returnFromCombat";

    static platform::EventDispatcher& dispatcher();
};

} // namespace game::core
