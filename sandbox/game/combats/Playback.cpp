#include "sandbox/game/combats/Playback.h"

namespace sandbox::game {

namespace {

constexpr int SWAP = 350;
constexpr int CASCADE_LEVEL = 1'000; ///< Cells burst, others fall.
constexpr int CHANGED_CELLS = 800;
constexpr int NEW_FIELD = 1'500;
constexpr int FIVE_IN_ROW = 2'000;
constexpr int CAST = 1'200;
constexpr int EFFECT = 1'000;
constexpr int PHASE = 100;

int of(const duel::FieldChanges& changes) {
    int time = changes.isFiveInRow ? FIVE_IN_ROW : 0;
    for (const auto& action : changes.actions) {
        if (std::holds_alternative<duel::CellsAdded>(action)) // Each level ends with them.
            time += CASCADE_LEVEL;
        else if (std::holds_alternative<duel::CellsChanged>(action))
            time += CHANGED_CELLS;
        else if (std::holds_alternative<duel::FieldRefilled>(action))
            time += NEW_FIELD;
    }
    return time;
}

int of(const std::vector<duel::AppliedEffect>& effects, const std::vector<duel::TriggeredEffect>& triggered) {
    int time = int(triggered.size()) * EFFECT;
    for (const auto& effect : effects)
        time += EFFECT + of(effect.field);
    return time;
}

} // namespace

int Playback::of(const duel::TurnDone& turn) {
    return SWAP + game::of(turn.field) + game::of(turn.effects, turn.triggered);
}

int Playback::of(const duel::SpellCast& cast) {
    return CAST + game::of(cast.effects, cast.triggered);
}

int Playback::of(const duel::PhaseChanges& changes) {
    return PHASE + game::of(changes.effects, changes.triggered);
}

} // namespace sandbox::game
