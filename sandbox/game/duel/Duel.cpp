#include "sandbox/game/duel/Duel.h"

#include <algorithm>
#include <stdexcept>

namespace sandbox::duel {

namespace {

void require(Refusal refusal) {
    if (refusal != Refusal::NONE)
        throw std::logic_error("A move that the rules refuse: " + std::to_string(int(refusal)));
}

PlayerChange& changeOf(std::vector<PlayerChange>& changes, const Duelist& duelist) {
    for (auto& change : changes) {
        if (change.userId == duelist.userId)
            return change;
    }
    PlayerChange& change = changes.emplace_back();
    change.userId = duelist.userId;
    change.current = duelist.skills;
    return change;
}

} // namespace

Duel::Duel(std::shared_ptr<const Rules> rules, Duelist one, Duelist other, uint64_t seed, Opening opening)
    : _rules(std::move(rules)), _duelists{std::move(one), std::move(other)}, _dice(seed) {
    _owner = opening.firstUserId ? size_t(opening.firstUserId == _duelists[1].userId) : size_t(_dice.roll(2));
    _field = opening.field ? *opening.field : newField();
}

const Duelist& Duel::duelist(int userId) const {
    return _duelists[0].userId == userId ? _duelists[0] : _duelists[1];
}

const Duelist& Duel::opponentOf(int userId) const {
    return _duelists[0].userId == userId ? _duelists[1] : _duelists[0];
}

std::vector<PlayerChange> Duel::start() {
    return {};
}

PhaseChanges Duel::startTurn() {
    if (_turnNumber > 0)
        _owner = 1 - _owner;
    _phase = Phase::ACTION;
    PhaseChanges changes{.userId = ownerId(), .turnNumber = ++_turnNumber};
    for (auto& spell : owner().spells) {
        if (spell.skills[SpellSkill::TURNS_TO_WAIT] == 0)
            continue;
        SpellChange change{.key = spell.key, .delta = {}, .castCount = {}};
        change.delta[SpellSkill::TURNS_TO_WAIT] = -1;
        --spell.skills[SpellSkill::TURNS_TO_WAIT];
        changeOf(changes.players, owner()).spells.push_back(change);
    }
    return changes;
}

PhaseChanges Duel::endTurn() {
    _phase = Phase::WAITING;
    return {.userId = ownerId(), .turnNumber = _turnNumber};
}

void Duel::surrender(int userId) {
    _loserId = userId;
}

Refusal Duel::checkSwap(int userId, Position moved, Position other) const {
    if (isOver())
        return Refusal::IS_OVER;
    if (userId != ownerId())
        return Refusal::NOT_OWNER;
    if (_phase != Phase::ACTION)
        return Refusal::WRONG_PHASE;
    if (!Field::holds(moved) || !Field::holds(other))
        return Refusal::INVALID_POSITION;
    return _field.isSwapEffective(moved, other) ? Refusal::NONE : Refusal::NO_LINE;
}

TurnDone Duel::swap(Position moved, Position other) {
    require(checkSwap(ownerId(), moved, other));
    TurnDone turn{.userId = ownerId(), .moved = moved, .other = other};
    _phase = Phase::DONE;
    _field.swap(moved, other);
    settleField(turn.field);
    return turn;
}

Refusal Duel::checkCast(int userId, const SpellKey& key, Position) const {
    if (isOver())
        return Refusal::IS_OVER;
    if (userId != ownerId())
        return Refusal::NOT_OWNER;
    if (_phase != Phase::ACTION)
        return Refusal::WRONG_PHASE;
    const auto* spell = duelist(userId).findSpell(key);
    const auto* rule = _rules->findSpell(key.spellId);
    if (!spell || !rule)
        return Refusal::NO_SUCH_SPELL;
    if (spell->skills[SpellSkill::TURNS_TO_WAIT] > 0 || spell->castCount == 0)
        return Refusal::SPELL_UNAVAILABLE;
    const auto& prices = rule->at(spell->level).prices;
    const bool isAffordable = std::ranges::all_of(
        prices, [&](const auto& price) { return duelist(userId).skills[price.first] >= price.second; });
    return isAffordable ? Refusal::NONE : Refusal::SPELL_UNAVAILABLE;
}

SpellCast Duel::cast(const SpellKey& key, Position position) {
    require(checkCast(ownerId(), key, position));
    auto& spell = *std::ranges::find(owner().spells, key, &Duelist::Spell::key);
    const auto& rule = *_rules->findSpell(key.spellId);
    SpellCast cast{.userId = ownerId(), .key = key, .level = spell.level, .position = position};

    SpellChange change{.key = key, .delta = {}, .castCount = {}};
    change.delta[SpellSkill::TURNS_TO_WAIT] = rule.at(spell.level).skills[SpellSkill::COOLDOWN];
    spell.skills[SpellSkill::TURNS_TO_WAIT] += change.delta[SpellSkill::TURNS_TO_WAIT];
    if (spell.castCount)
        change.castCount = --*spell.castCount;
    changeOf(cast.players, owner()).spells.push_back(change);
    for (const auto& [skill, price] : rule.at(spell.level).prices)
        add(cast.players, owner(), skill, -price);

    for (const auto* effect : rule.effects) {
        auto& applied = cast.effects.emplace_back();
        applied.effectId = effect->id;
        const auto& skills = effect->at(spell.level).skills;
        Duelist& target = effect->isOnCaster ? owner() : other();
        for (size_t i = 0; i < Skills::COUNT; ++i) {
            const int amount = *(skills.begin() + i);
            if (Skill(i + 1) == Skill::HEALTH && amount < 0)
                strike(applied.players, target, -amount);
            else if (amount != 0)
                add(applied.players, target, Skill(i + 1), amount);
        }
    }
    return cast;
}

void Duel::add(std::vector<PlayerChange>& changes, Duelist& duelist, Skill skill, int amount) {
    Skills& skills = duelist.skills;
    int value = skills[skill] + amount;
    switch (skill) { // What fills up has its limits, the others grow as they like.
    case Skill::HEALTH:
        value = std::clamp(value, 0, skills[Skill::MAX_HEALTH]);
        break;
    case Skill::MANA:
        value = std::clamp(value, 0, skills[Skill::MAX_MANA]);
        break;
    case Skill::RAGE:
        value = std::clamp(value, 0, skills[Skill::MAX_RAGE]);
        break;
    case Skill::SHIELD:
        value = std::clamp(value, 0, skills[Skill::MAX_SHIELD]);
        break;
    default:
        break;
    }
    if (value == skills[skill])
        return;
    PlayerChange& change = changeOf(changes, duelist);
    change.delta[skill] += value - skills[skill];
    skills[skill] = value;
    change.current = skills;
    if (skills[Skill::HEALTH] == 0 && !isOver())
        _loserId = duelist.userId;
}

void Duel::strike(std::vector<PlayerChange>& changes, Duelist& target, int damage) {
    const Skills& skills = target.skills;
    if (skills[Skill::SHIELD] > 0 && skills[Skill::SHIELD] == skills[Skill::MAX_SHIELD])
        add(changes, target, Skill::SHIELD, -skills[Skill::SHIELD]); // It breaks in place of its bearer.
    else
        add(changes, target, Skill::HEALTH, -damage);
}

void Duel::popGroup(const Field::Group& group, FieldChanges& changes) {
    CellsPopped popped{.kind = group.kind, .cells = group.cells, .players = {}};
    const int gain = _rules->gain(Rules::Kind(group.kind), int(group.cells.size()));
    switch (Rules::Kind(group.kind)) {
    case Rules::MANA:
        add(popped.players, owner(), Skill::MANA, gain);
        break;
    case Rules::RAGE:
        add(popped.players, owner(), Skill::RAGE, gain);
        break;
    case Rules::SHIELD:
        add(popped.players, owner(), Skill::SHIELD, gain);
        break;
    case Rules::ATTACK:
        strike(popped.players, other(), gain);
        break;
    case Rules::HEALTH:
        add(popped.players, owner(), Skill::HEALTH, gain);
        break;
    }
    for (const Position cell : group.cells)
        _field.set(cell, Field::NOTHING);
    changes.isFiveInRow |= group.longestLine >= 5;
    changes.actions.push_back(std::move(popped));
}

CellsAdded Duel::fillGaps() {
    _field.sink();
    CellsAdded added;
    for (int x = 0; x < Field::SIZE; ++x) {
        for (int y = 0; y < Field::SIZE; ++y) {
            if (_field.at({x, y}) != Field::NOTHING)
                continue;
            _field.set({x, y}, 1 + _dice.roll(Rules::KINDS));
            added.cells.emplace_back(Position{x, y}, _field.at({x, y}));
        }
    }
    return added;
}

void Duel::settleField(FieldChanges& changes) {
    for (auto groups = _field.findGroups(); !groups.empty(); groups = _field.findGroups()) {
        for (const auto& group : groups)
            popGroup(group, changes);
        changes.actions.push_back(fillGaps());
    }
    if (!_field.hasEffectiveSwap()) {
        _field = newField();
        changes.actions.push_back(FieldRefilled{_field});
    }
}

Field Duel::newField() {
    Field field;
    do {
        for (int y = 0; y < Field::SIZE; ++y) {
            for (int x = 0; x < Field::SIZE; ++x)
                field.set({x, y}, 1 + _dice.roll(Rules::KINDS));
        }
    } while (!field.findGroups().empty() || !field.hasEffectiveSwap());
    return field;
}

} // namespace sandbox::duel
