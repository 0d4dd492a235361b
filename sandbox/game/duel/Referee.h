#pragma once

#include "sandbox/game/duel/Duel.h"
#include "sandbox/game/duel/Toll.h"

#include <map>
#include <string>

namespace sandbox::duel {

/// A rule was broken, or what was told of a move is not what happened.
class FoulPlay : public std::logic_error {
    using std::logic_error::logic_error;
};

/// Follows a duel as a client does, from nothing but what is told of it, and compares after each step.
class Referee {
public:
    explicit Referee(const Duel& duel);

    void watch(const PlayerChanges& start);
    void watch(const PhaseChanges& phase);
    void watch(const TurnDone& turn);
    void watch(const SpellCast& cast);

private:
    void take(const PlayerChanges& changes);
    void take(const std::vector<AppliedEffect>& effects);
    void take(const std::vector<TriggeredEffect>& effects);
    void take(const std::vector<LongEffect>& changedEffects);
    void take(const FieldChanges& changes);
    void take(const CellsPopped& popped);
    void take(const CellsAdded& added);
    void take(const CellsChanged& changed);
    void take(const FieldRefilled& refilled);
    void changeSkills(Duelist& duelist, const Skills& delta, const Skills& current);
    void count(const std::vector<Toll>& tolls);
    void compare() const;
    void compare(const Duelist& seen) const;
    Duelist& duelist(int userId);

    const Duel& _duel;
    Field _field;
    std::array<Duelist, 2> _duelists;
    std::map<int, int> _countedHealth; ///< Of each user, by the numbers that are shown over him.
};

} // namespace sandbox::duel
