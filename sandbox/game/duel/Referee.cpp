#include "sandbox/game/duel/Referee.h"

#include <algorithm>
#include <functional>

namespace sandbox::duel {

namespace {

void demand(bool isRight, const std::string& rule) {
    if (!isRight)
        throw FoulPlay(rule);
}

bool hasGaps(const Field& field) {
    for (int i = 0; i < Field::SIZE * Field::SIZE; ++i) {
        if (field.at({i % Field::SIZE, i / Field::SIZE}) == Field::NOTHING)
            return true;
    }
    return false;
}

} // namespace

Referee::Referee(const Duel& duel)
    : _duel(duel), _field(duel.field()), _duelists{duel.duelist(duel.ownerId()), duel.opponentOf(duel.ownerId())} {
    watch(PlayerChanges());
}

void Referee::watch(const PlayerChanges& start) {
    take(start);
    for (const auto& player : _duelists)
        _countedHealth[player.userId] = player.skills[Skill::HEALTH];
    compare();
}

void Referee::watch(const PhaseChanges& phase) {
    demand(phase.userId == _duel.ownerId() && phase.turnNumber == _duel.turnNumber(), "A phase belongs to its turn");
    take(phase.players);
    take(phase.effects);
    take(phase.changedEffects);
    take(phase.triggered);
    count(Toll::of(phase));
    compare();
}

void Referee::watch(const TurnDone& turn) {
    demand(_field.isSwapEffective(turn.moved, turn.other), "A swap makes a line");
    _field.swap(turn.moved, turn.other);
    demand(!turn.field.actions.empty(), "A line pops");
    take(turn.field);
    take(turn.effects);
    take(turn.triggered);
    count(Toll::of(turn));
    compare();
}

void Referee::watch(const SpellCast& cast) {
    take(cast.players);
    take(cast.effects);
    take(cast.triggered);
    count(Toll::of(cast));
    compare();
}

void Referee::take(const PlayerChanges& changes) {
    for (const auto& change : changes) {
        Duelist& player = duelist(change.userId);
        changeSkills(player, change.delta, change.current);
        for (const auto& [key, delta, castCount] : change.spells) {
            auto* spell = player.findSpell(key);
            demand(spell, "A spell that changes is there");
            std::ranges::transform(spell->skills, delta, spell->skills.begin(), std::plus());
            spell->castCount = castCount;
        }
        for (const int id : change.removedEffects)
            demand(std::erase_if(player.effects, [&](const auto& effect) { return effect.id == id; }) == 1,
                "An effect that ends was there");
        for (const auto& effect : change.addedEffects) {
            demand(effect.ownerId == player.userId, "An effect lies on its owner");
            static_cast<LongEffect&>(player.effects.emplace_back()) = effect;
        }
    }
}

void Referee::take(const std::vector<AppliedEffect>& effects) {
    for (const auto& effect : effects) {
        take(effect.players);
        take(effect.field);
    }
}

void Referee::take(const std::vector<TriggeredEffect>& effects) {
    for (const auto& effect : effects)
        changeSkills(duelist(effect.userId), effect.delta, effect.current);
}

void Referee::take(const std::vector<LongEffect>& changedEffects) {
    for (const auto& changed : changedEffects) {
        auto& effects = duelist(changed.ownerId).effects;
        const auto found = std::ranges::find(effects, changed.id, &LongEffect::id);
        demand(found != effects.end() && changed.turnsLeft == found->turnsLeft - 1, "An effect gets older");
        found->turnsLeft = changed.turnsLeft;
    }
}

void Referee::take(const FieldChanges& changes) {
    for (const auto& action : changes.actions)
        std::visit([&](const auto& each) { take(each); }, action);
}

void Referee::take(const CellsPopped& popped) {
    demand(!popped.cells.empty(), "Somewhere cells pop");
    for (const Position cell : popped.cells) {
        demand(Field::holds(cell) && _field.at(cell) == popped.kind, "Only cells of one kind pop together");
        _field.set(cell, Field::NOTHING);
    }
    take(popped.players);
}

void Referee::take(const CellsAdded& added) {
    _field.sink();
    for (const auto& [cell, kind] : added.cells) {
        demand(Field::holds(cell) && _field.at(cell) == Field::NOTHING, "Cells fall into gaps");
        demand(kind >= 1 && kind <= Rules::KINDS, "Cells are of known kinds");
        _field.set(cell, kind);
    }
    demand(!hasGaps(_field), "All gaps are filled");
}

void Referee::take(const CellsChanged& changed) {
    for (const Position cell : changed.cells)
        _field.set(cell, changed.kind);
}

void Referee::take(const FieldRefilled& refilled) {
    demand(!_field.hasEffectiveSwap(), "The field is refilled when no move is left");
    _field = refilled.field;
}

void Referee::changeSkills(Duelist& player, const Skills& delta, const Skills& current) {
    std::ranges::transform(player.skills, delta, player.skills.begin(), std::plus());
    demand(player.skills == current, "The sum of all changes is what there is");
    const auto isWithin = [&](Skill value, Skill limit) {
        return player.skills[value] >= 0 && player.skills[value] <= player.skills[limit];
    };
    demand(isWithin(Skill::HEALTH, Skill::MAX_HEALTH) && isWithin(Skill::MANA, Skill::MAX_MANA) &&
               isWithin(Skill::RAGE, Skill::MAX_RAGE) && isWithin(Skill::SHIELD, Skill::MAX_SHIELD),
        "Skills keep within their limits");
}

void Referee::count(const std::vector<Toll>& tolls) {
    for (const auto& toll : tolls) {
        int& health = _countedHealth[toll.userId];
        health = std::max(0, health + toll.healing - toll.wounds);
    }
}

void Referee::compare() const {
    demand(_field == _duel.field(), "The field is what was told");
    for (const auto& player : _duelists)
        compare(player);
    if (!_duel.isOver())
        demand(_field.findGroups().empty() && _field.hasEffectiveSwap(), "The field rests, and a move is left");
}

void Referee::compare(const Duelist& seen) const {
    const Duelist& real = _duel.duelist(seen.userId);
    demand(seen.skills == real.skills, "The skills are what was told");
    demand(_countedHealth.at(seen.userId) == seen.skills[Skill::HEALTH], "Whoever counts wounds and healing is right");
    const auto sameSpell = [](const auto& a, const auto& b) {
        return a.skills == b.skills && a.castCount == b.castCount && a.skills[SpellSkill::SILENCE] >= 0 &&
               a.skills[SpellSkill::TURNS_TO_WAIT] >= 0;
    };
    demand(std::ranges::equal(seen.spells, real.spells, sameSpell), "The spells are what was told");
    const auto sameEffect = [](const auto& a, const auto& b) { return a.id == b.id && a.turnsLeft == b.turnsLeft; };
    demand(std::ranges::equal(seen.effects, real.effects, sameEffect), "The long effects are what was told");
}

Duelist& Referee::duelist(int userId) {
    return _duelists[0].userId == userId ? _duelists[0] : _duelists[1];
}

} // namespace sandbox::duel
