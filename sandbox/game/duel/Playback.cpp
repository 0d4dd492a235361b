#include "sandbox/game/duel/Playback.h"

namespace sandbox::duel {

namespace {

constexpr int SWAP = 350;
constexpr int CASCADE_LEVEL = 1'000; ///< Cells burst, others fall.
constexpr int CHANGED_CELLS = 800;
constexpr int NEW_FIELD = 1'500;
constexpr int FIVE_IN_ROW = 2'000;
constexpr int CAST = 1'200;
constexpr int EFFECT = 1'000;
constexpr int PHASE = 100;

int of(const FieldChanges& changes) {
    int time = changes.isFiveInRow ? FIVE_IN_ROW : 0;
    for (const auto& action : changes.actions) {
        if (std::holds_alternative<CellsAdded>(action)) // Each level ends with them.
            time += CASCADE_LEVEL;
        else if (std::holds_alternative<CellsChanged>(action))
            time += CHANGED_CELLS;
        else if (std::holds_alternative<FieldRefilled>(action))
            time += NEW_FIELD;
    }
    return time;
}

int of(const std::vector<AppliedEffect>& effects, const std::vector<TriggeredEffect>& triggered) {
    int time = int(triggered.size()) * EFFECT;
    for (const auto& effect : effects)
        time += EFFECT + of(effect.field);
    return time;
}

} // namespace

int Playback::of(const TurnDone& turn) {
    return SWAP + duel::of(turn.field) + duel::of(turn.effects, turn.triggered);
}

int Playback::of(const SpellCast& cast) {
    return CAST + duel::of(cast.effects, cast.triggered);
}

int Playback::of(const PhaseChanges& changes) {
    return PHASE + duel::of(changes.effects, changes.triggered);
}

} // namespace sandbox::duel
