#pragma once

#include "game/combat/animation/CombatActionView.h"

#include <optional>

namespace game::combat {

/// The signs for what happens on the field and to the players: one view for each, made when it is first needed and used
/// again. Both players share those of players.
class CombatActionManager {
public:
    CombatActionManager() = delete;

    static constexpr const char* FIELD_MATCH5 = "match5";
    static constexpr const char* FIELD_REFILL = "refill";
    static constexpr const char* FIELD_PARALYSIS = "paralysis_field";
    static constexpr const char* PLAYER_SILENCE = "silence";
    static constexpr const char* PLAYER_PARALYSIS = "paralysis_player";
    static constexpr const char* PLAYER_STUN = "stun";

    /// Null for an unknown action.
    static std::shared_ptr<CombatActionView> getActionView(const std::string& action);
    /// Fades it out if it was ever shown. Whoever queued it hides it through the `AnimationsController`.
    static void hideActionView(const std::string& action);
    static void destroyViews();
    /// What the sign covers that is seen at this point of the combat view; nothing when there is none.
    static std::optional<display::Rectangle> areaAt(display::Point point);
};

} // namespace game::combat
