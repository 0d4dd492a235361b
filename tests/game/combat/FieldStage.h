#pragma once

#include "game/combat/field/CombatField.h"
#include "sandbox/game/duel/Field.h"
#include "tests/toolkit/DeviceTest.h"

#include <string_view>

namespace tests {

/// The field of a duel alone on a stage, drawn as large as in the game, with a finger and a clock that the test moves.
///
/// Fields are drawn as text, the top row first: 1 to 5 are kinds of stones, a point is an empty place.
class FieldStage : public DeviceTest {
protected:
    using CombatField = game::combat::CombatField;
    using Position = game::combat::Position;

    FieldStage();
    ~FieldStage() override;

    static game::combat::FieldModel fieldOf(std::string_view rows);
    static game::combat::FieldModel fieldOf(const sandbox::duel::Field& field);
    /// What is to be seen, by the places where the stones stand on the screen.
    game::combat::FieldModel shownField() const;

    /// All stones have fallen in, and the player may move.
    void startGame(const game::combat::FieldModel& model);
    void play(double seconds, const std::function<void()>& eachFrame = {});

    // The finger, from the middle of a stone by so many cells.
    void pressOn(Position place);
    void dragTo(Position from, double right, double up);
    void dragAndRelease(Position from, double right, double up);
    void tapOn(Position place);
    /// Alone, without a moment passing.
    void pointAt(std::string_view type, Position from, double right, double up);

    std::shared_ptr<CombatField> field;
    std::shared_ptr<game::combat::LazyPlayerModel> player;
    std::vector<std::pair<Position, Position>> swaps; ///< What the server was asked for.

private:
    display::Point onStage(Position place, double right = 0, double up = 0) const;
};

} // namespace tests
