#pragma once

#include "game/combat/field/FieldActionData.h"
#include "toolkit/display/SmartSprite.h"

namespace game::combat {

/// The 6 x 6 cells of the duel. Takes the player's swap, and plays back what the server says about the field, one step
/// after the other. It never decides what a swap brings.
class CombatField : public toolkit::SmartDisplayObjectContainer {
public:
    /// A touch while it is not the player's turn.
    static constexpr std::string_view EVENT_TOUCHED_ON_ENEMY_TURN = "touchedOnEnemyTurn";
    static constexpr std::string_view EVENT_CELLS_POPPED = "cellsPopped";
    /// All cells have come, at the start or after a refill.
    static constexpr std::string_view EVENT_FIELD_FILLED = "fieldFilled";

    void addFieldAction(FieldActionData action);

    /// The player may act now.
    void setActive(bool isActive);
    /// Of a swap that is possible, as soon as the player may act.
    void showHint();

    /// A cell can be dragged only between these two.
    void setPossibleRegion(Position from, Position to);
    void resetPossibleRegion();

    bool fieldFilled() const { return false; }

protected:
    CombatField() = default;
};

} // namespace game::combat
