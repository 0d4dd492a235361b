#include "sandbox/game/duel/Trial.h"

#include "sandbox/game/duel/Playback.h"
#include "sandbox/game/duel/Referee.h"

namespace sandbox::duel {

Trial::Outcome Trial::play(std::shared_ptr<const Rules> rules, std::array<Side, 2> sides, uint64_t seed) {
    sides[0].duelist.userId = 1;
    sides[1].duelist.userId = 2;
    Duel duel(std::move(rules), sides[0].duelist, sides[1].duelist, seed);
    std::array opponents{Opponent(1, sides[0].strength, seed + 1), Opponent(2, sides[1].strength, seed + 2)};
    Outcome outcome{.first = duel.ownerId() - 1};
    int milliseconds = Playback::BEGINNING;
    const auto show = [&](const auto& changes) { milliseconds += Playback::of(changes); };

    const auto feel = [&] {
        for (auto& opponent : opponents)
            outcome.expressions += opponent.feel(duel).has_value();
    };

    Referee referee(duel);
    referee.watch(duel.start());
    feel();
    while (!duel.isOver()) {
        if (duel.turnNumber() == MOST_TURNS)
            throw FoulPlay("A duel ends");
        const std::array before{duel.duelist(1).skills, duel.duelist(2).skills};
        const auto begin = duel.startTurn();
        referee.watch(begin);
        show(begin);
        while (duel.canAct()) {
            const size_t side = size_t(duel.ownerId()) - 1;
            const auto move = opponents[side].think(duel);
            milliseconds += move.thinkingMilliseconds;
            if (move.kind == Opponent::Move::Kind::PASS)
                break;
            if (move.kind == Opponent::Move::Kind::CAST) {
                ++outcome.casts[side][move.spell.spellId];
                const auto cast = duel.cast(move.spell, move.position);
                referee.watch(cast);
                show(cast);
            } else {
                const auto turn = duel.swap(move.position, move.other);
                referee.watch(turn);
                show(turn);
                outcome.fives += turn.field.isFiveInRow;
            }
        }
        const auto end = duel.endTurn();
        referee.watch(end);
        show(end);
        feel();
        if (duel.isOver()) {
            const Skills& loser = before[size_t(duel.opponentOf(duel.winnerId()).userId) - 1];
            outcome.lastTurnTook = 100 * loser[Skill::HEALTH] / loser[Skill::MAX_HEALTH];
        }
    }
    outcome.winner = duel.winnerId() - 1;
    outcome.turns = duel.turnNumber();
    outcome.minutes = milliseconds / 60'000.0;
    for (const int side : {0, 1})
        outcome.healthLeft[size_t(side)] = duel.duelist(side + 1).skills[Skill::HEALTH];
    return outcome;
}

} // namespace sandbox::duel
