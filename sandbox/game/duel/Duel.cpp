#include "sandbox/game/duel/Duel.h"

#include <algorithm>

namespace sandbox::duel {

namespace {

void require(Refusal refusal) {
    if (refusal != Refusal::NONE)
        throw std::logic_error("A move that the rules refuse: " + std::to_string(int(refusal)));
}

std::vector<Position> cellsOf(const FieldEffect& effect, Position aim, const Field& field) {
    std::vector<Position> cells;
    for (const Position offset : effect.area) {
        const Position cell{aim.x + offset.x, aim.y + offset.y};
        if (Field::holds(cell) && field.at(cell) != Field::NOTHING)
            cells.push_back(cell);
    }
    for (int i = 0; i < Field::SIZE * Field::SIZE && effect.area.empty(); ++i) {
        const Position cell{i % Field::SIZE, i / Field::SIZE};
        if (field.at(cell) == effect.from)
            cells.push_back(cell);
    }
    return cells;
}

} // namespace

Duel::Duel(std::shared_ptr<const Rules> rules, Duelist one, Duelist other, uint64_t seed, Opening opening)
    : _rules(std::move(rules)), _duelists{std::move(one), std::move(other)}, _dice(seed) {
    _owner = opening.firstUserId ? sideOf(opening.firstUserId) : size_t(_dice.roll(2));
    _field = opening.field ? *opening.field : newField();
    for (auto& duelist : _duelists) {
        std::erase_if(duelist.spells, [&](const auto& spell) { // Content may have changed since he got it.
            const auto* rule = _rules->findSpell(spell.key.spellId);
            return !rule || spell.level < 1 || spell.level > int(rule->levels.size());
        });
        if (!opening.hasShields)
            duelist.skills[Skill::MAX_SHIELD] = duelist.skills[Skill::SHIELD] = 0;
        if (!opening.hasMana)
            duelist.skills[Skill::MAX_MANA] = duelist.skills[Skill::MANA] = 0;
        if (!opening.hasRage)
            duelist.skills[Skill::MAX_RAGE] = duelist.skills[Skill::RAGE] = 0;
    }
    owner().skills[Skill::MANA] += opening.firstMana;
    wearPassives(0);
    wearPassives(1);
}

// --- What there is ---

int Duel::loserId() const {
    for (const auto& duelist : _duelists) {
        if (duelist.skills[Skill::HEALTH] == 0)
            return duelist.userId;
    }
    return _quitterId;
}

bool Duel::canAct() const {
    if (_phase != Phase::ACTION || isOver())
        return false;
    const Duelist& owner = _duelists[_owner];
    return owner.skills[Skill::PARALYSIS] <= 0 || std::ranges::any_of(owner.spells, [&](const auto& spell) {
        return checkCast(owner.userId, spell.key) == Refusal::NONE;
    });
}

Duel Duel::foresee() const {
    Duel duel = *this;
    duel._isForeseeing = true;
    return duel;
}

// --- The order of a duel ---

PlayerChanges Duel::start() {
    PlayerChanges changes;
    opponent().add(changes, Skill::MANA, _rules->secondMana());
    for (const size_t side : {0, 1}) {
        const auto spells = _duelists[side].spells;
        for (const auto& spell : spells) {
            const Spell& rule = *_rules->findSpell(spell.key.spellId);
            for (const auto* effect : rule.effects) {
                if (rule.isPassive && effect->manner == Effect::Manner::INSTANT)
                    lay(*effect, spell, side, changes);
            }
        }
    }
    return changes;
}

PhaseChanges Duel::startTurn() {
    if (_turnNumber > 0)
        _owner = 1 - _owner;
    PhaseChanges changes{.userId = ownerId(), .turnNumber = ++_turnNumber};
    for (auto& duelist : _duelists)
        duelist.blowsOfTurn = 0;
    SpellSkills delta;
    delta[SpellSkill::TURNS_TO_WAIT] = -1;
    for (auto& spell : owner().spells) {
        if (spell.skills[SpellSkill::TURNS_TO_WAIT] > 0)
            owner().change(changes.players, spell, delta);
    }
    actPeriodically(changes);
    castDelayed(changes);
    changes.triggered = answer();
    _phase = owner().skills[Skill::STUN] > 0 ? Phase::DONE : Phase::ACTION;
    return changes;
}

PhaseChanges Duel::endTurn() {
    PhaseChanges changes{.userId = ownerId(), .turnNumber = _turnNumber};
    const auto effects = owner().effects;
    for (const auto& effect : effects) {
        if (effect.rule->manner != Effect::Manner::PERIODIC)
            owner().countDown(effect, changes.players, changes.changedEffects);
    }
    _phase = Phase::WAITING;
    return changes;
}

Refusal Duel::checkTurn(int userId) const {
    if (isOver())
        return Refusal::IS_OVER;
    if (userId != ownerId())
        return Refusal::NOT_OWNER;
    return _phase == Phase::ACTION ? Refusal::NONE : Refusal::WRONG_PHASE;
}

Refusal Duel::checkSwap(int userId, Position moved, Position other) const {
    if (const auto refusal = checkTurn(userId); refusal != Refusal::NONE)
        return refusal;
    if (!Field::holds(moved) || !Field::holds(other))
        return Refusal::INVALID_POSITION;
    if (duelist(userId).skills[Skill::PARALYSIS] > 0)
        return Refusal::PARALYZED;
    return _field.isSwapEffective(moved, other) ? Refusal::NONE : Refusal::NO_LINE;
}

TurnDone Duel::swap(Position moved, Position other) {
    require(checkSwap(ownerId(), moved, other));
    TurnDone turn{.userId = ownerId(), .moved = moved, .other = other};
    _phase = Phase::DONE;
    _field.swap(moved, other);
    settleField(turn.field);
    turn.triggered = answer();
    return turn;
}

Refusal Duel::checkCast(int userId, const SpellKey& key, Position position) const {
    if (const auto refusal = checkTurn(userId); refusal != Refusal::NONE)
        return refusal;
    const Duelist& caster = duelist(userId);
    const auto* spell = caster.findSpell(key);
    const auto* rule = spell ? _rules->findSpell(key.spellId) : nullptr;
    if (!rule || rule->isPassive)
        return Refusal::NO_SUCH_SPELL;

    const Skills& opponentSkills = opponentOf(userId).skills;
    const auto& level = rule->at(spell->level);
    const bool isAffordable = std::ranges::all_of(
        level.prices, [&](const auto& price) { return caster.skills[price.first] >= price.second; });
    if (spell->skills[SpellSkill::SILENCE] > 0 || spell->skills[SpellSkill::TURNS_TO_WAIT] > 0 || !isAffordable ||
        spell->castCount.value_or(1) <= 0 || !level.bounds.areMet(caster.skills, opponentSkills))
        return Refusal::SPELL_UNAVAILABLE;

    if (rule->isConsumed && !isGainingAnything(*rule, spell->level, caster))
        return Refusal::NOTHING_GAINED;
    const auto* aimed = rule->findAimed(caster.skills, opponentSkills);
    return aimed && cellsOf(*aimed, position, _field).empty() ? Refusal::INVALID_POSITION : Refusal::NONE;
}

bool Duel::isGainingAnything(const Spell& rule, int level, const Duelist& caster) const {
    return !rule.fieldEffects.empty() || std::ranges::any_of(rule.effects, [&](const Effect* effect) {
        bool isGaining = effect->manner != Effect::Manner::INSTANT || !effect->isOnCaster;
        effect->at(level).skills.forEach(
            [&](Skill skill, int amount) { isGaining = isGaining || caster.changeBy(skill, amount) != 0; });
        return isGaining;
    });
}

SpellCast Duel::cast(const SpellKey& key, Position position) {
    require(checkCast(ownerId(), key, position));
    Duelist::Spell& spell = *owner().findSpell(key);
    const Spell& rule = *_rules->findSpell(key.spellId);
    const auto& level = rule.at(spell.level);
    SpellCast cast{.userId = ownerId(), .key = key, .level = spell.level, .position = position};

    if (spell.castCount)
        --*spell.castCount;
    SpellSkills delta;
    delta[SpellSkill::TURNS_TO_WAIT] = level.skills[SpellSkill::COOLDOWN];
    owner().change(cast.players, spell, delta);
    for (const auto& [skill, price] : level.prices)
        owner().add(cast.players, skill, -price);

    if (key.artikulId == 0)
        _occurrences.push_back({Effect::Occasion::SPELL_CAST, _owner});
    cast.delay = level.skills[SpellSkill::DELAY];
    if (cast.delay > 0) {
        cast.delayedSpellId = ++_lastEffectId;
        owner().delayedSpells.push_back({cast.delayedSpellId, key, spell.level, cast.delay, position});
    } else {
        act(spell, position, 0, cast.effects);
    }
    cast.triggered = answer();
    return cast;
}

// --- What spells do ---

// Runes and gifts that last are there from the beginning. What they do once waits for the start.
void Duel::wearPassives(size_t side) {
    Duelist& duelist = _duelists[side];
    PlayerChanges unseen;
    for (auto& spell : duelist.spells) {
        const Spell& rule = *_rules->findSpell(spell.key.spellId);
        if (rule.isStartingTired)
            spell.skills[SpellSkill::TURNS_TO_WAIT] = rule.at(spell.level).skills[SpellSkill::COOLDOWN];
        for (const auto* effect : rule.effects) {
            if (rule.isPassive && effect->manner != Effect::Manner::INSTANT)
                lay(*effect, spell, side, unseen);
        }
    }
}

void Duel::act(
    const Duelist::Spell& spell, Position position, int delayedSpellId, std::vector<AppliedEffect>& applied) {
    const Spell& rule = *_rules->findSpell(spell.key.spellId);
    const auto* aimed = rule.findAimed(owner().skills, opponent().skills);
    for (const auto* effect : rule.effects) {
        if (isOver())
            return;
        AppliedEffect& changes = applied.emplace_back();
        changes.effectId = effect->id;
        changes.delayedSpellId = delayedSpellId;
        lay(*effect, spell, _owner, changes.players);
    }
    for (const auto* effect : rule.fieldEffects) {
        if (isOver())
            return;
        if (effect != aimed && (!effect->area.empty() || !effect->bounds.areMet(owner().skills, opponent().skills)))
            continue;
        AppliedEffect& changes = applied.emplace_back();
        changes.effectId = effect->id;
        changes.isOfField = true;
        changes.delayedSpellId = delayedSpellId;
        changeField(*effect, position, changes.field);
    }
}

void Duel::lay(const Effect& effect, const Duelist::Spell& spell, size_t casterSide, PlayerChanges& changes) {
    const auto& level = effect.at(spell.level);
    const Duelist& caster = _duelists[casterSide];
    Skills skills = level.skills;
    if (spell.key.artikulId == 0) // Things are as strong in any hand.
        skills[Skill::HEALTH] = _rules->withBonus(skills[Skill::HEALTH], Skill::WILL, caster.skills);

    const bool isOnCaster = effect.isOnCaster || effect.manner == Effect::Manner::ANSWERING;
    const size_t side = isOnCaster ? casterSide : 1 - casterSide;
    Duelist& target = _duelists[side];
    if (level.isCleansing)
        target.loseCurses(changes);
    if (effect.manner == Effect::Manner::INSTANT) {
        changeSkills(skills, side, casterSide, changes);
        return;
    }
    Duelist::ActiveEffect active;
    active.id = ++_lastEffectId;
    active.effectId = effect.id;
    active.level = spell.level;
    active.turnsLeft = level.duration;
    active.casterId = caster.userId;
    active.ownerId = target.userId;
    active.rule = &effect;
    active.skills = skills;
    target.takeEffect(changes, std::move(active));
}

void Duel::changeSkills(const Skills& skills, size_t side, size_t causeSide, PlayerChanges& changes) {
    Duelist& target = _duelists[side];
    skills.forEach([&](Skill skill, int amount) {
        if (skill != Skill::HEALTH || amount > 0)
            target.add(changes, skill, amount);
        else if (side == causeSide)
            target.sacrifice(changes, -amount);
        else
            strike(side, -amount, changes);
    });
}

void Duel::changeField(const FieldEffect& effect, Position position, FieldChanges& changes) {
    auto cells = cellsOf(effect, position, _field);
    if (effect.to == Field::NOTHING) {
        popCells(cells, changes);
        fillGaps(changes);
    } else {
        std::erase_if(cells, [&](Position cell) { return _field.at(cell) == effect.to; });
        for (const Position cell : cells)
            _field.set(cell, effect.to);
        if (!cells.empty())
            changes.actions.push_back(CellsChanged{.cells = std::move(cells), .kind = effect.to});
    }
    settleField(changes);
}

void Duel::actPeriodically(PhaseChanges& changes) {
    const auto effects = owner().effects; // They end under way.
    for (const auto& effect : effects) {
        if (effect.rule->manner != Effect::Manner::PERIODIC || isOver())
            continue;
        AppliedEffect& applied = changes.effects.emplace_back();
        applied.effectId = effect.effectId;
        applied.longEffectId = effect.id;
        effect.skills.forEach([&](Skill skill, int amount) { owner().add(applied.players, skill, amount); });
        owner().countDown(effect, applied.players, changes.changedEffects);
    }
}

void Duel::castDelayed(PhaseChanges& changes) {
    const auto spells = std::exchange(owner().delayedSpells, {});
    for (auto spell : spells) {
        if (--spell.turnsLeft > 0) {
            owner().delayedSpells.push_back(spell);
            continue;
        }
        act({.key = spell.key, .level = spell.level}, spell.position, spell.id, changes.effects);
        changes.appliedDelayedSpells.push_back(spell.id);
    }
}

// Answers are not answered in turn.
std::vector<TriggeredEffect> Duel::answer() {
    std::vector<TriggeredEffect> answers;
    const auto occurrences = std::exchange(_occurrences, {});
    for (const auto& [occasion, side] : occurrences) {
        for (const auto& effect : _duelists[side].effects) {
            if (effect.rule->occasion != occasion || isOver())
                continue;
            PlayerChanges changes;
            changeSkills(effect.skills, effect.rule->isOnCaster ? side : 1 - side, side, changes);
            for (const auto& change : changes)
                answers.push_back({.userId = change.userId,
                    .effectId = effect.effectId,
                    .delta = change.delta,
                    .current = change.current,
                    .excess = change.excess,
                    .longEffectId = effect.id,
                    .casterId = effect.casterId});
        }
    }
    _occurrences.clear();
    return answers;
}

// --- What the field does ---

void Duel::settleField(FieldChanges& changes) {
    for (auto lines = _field.findGroups(); !lines.empty() && !isOver(); lines = _field.findGroups()) {
        for (const auto& line : lines)
            popLine(line, changes);
        fillGaps(changes);
    }
    if (!_isForeseeing && !isOver() && !_field.hasEffectiveSwap()) {
        _field = newField();
        changes.actions.push_back(FieldRefilled{_field});
    }
}

void Duel::popLine(const Field::Group& line, FieldChanges& changes) {
    const auto kind = Rules::Kind(line.kind);
    if (line.longestLine >= 5 && !changes.isFiveInRow) {
        changes.isFiveInRow = true;
        _occurrences.push_back({Effect::Occasion::FIVE_IN_ROW, _owner});
    }
    pop(kind, line.cells, _rules->gainOfLine(kind, int(line.cells.size())), changes);
}

void Duel::popCells(const std::vector<Position>& cells, FieldChanges& changes) {
    std::array<std::vector<Position>, Rules::KINDS> kinds;
    for (const Position cell : cells)
        kinds[size_t(_field.at(cell)) - 1].push_back(cell);
    for (int i = 0; i < Rules::KINDS; ++i) {
        const auto& alike = kinds[size_t(i)];
        const auto kind = Rules::Kind(i + 1);
        if (!alike.empty())
            pop(kind, alike, _rules->gainOfCells(kind, int(alike.size())), changes);
    }
}

void Duel::pop(Rules::Kind kind, const std::vector<Position>& cells, int gain, FieldChanges& changes) {
    for (const Position cell : cells)
        _field.set(cell, Field::NOTHING);
    auto& popped = std::get<CellsPopped>(changes.actions.emplace_back(CellsPopped{.kind = kind, .cells = cells}));
    if (isOver() || gain == 0)
        return;
    switch (kind) {
    case Rules::MANA:
        owner().add(popped.players, Skill::MANA, gain);
        return;
    case Rules::RAGE:
        owner().add(popped.players, Skill::RAGE, gain);
        return;
    case Rules::SHIELD:
        owner().add(popped.players, Skill::SHIELD, gain);
        return;
    case Rules::ATTACK:
        useSwords(gain, popped.players);
        return;
    case Rules::HEALTH:
        owner().add(popped.players, Skill::HEALTH, _rules->withBonus(gain, Skill::HEALING, owner().skills));
        return;
    }
}

void Duel::useSwords(int gain, PlayerChanges& changes) {
    int damage = _rules->withBonus(gain, Skill::ATTACK, owner().skills);
    const int rage = owner().skills[Skill::RAGE];
    if (rage > 0 && rage == owner().skills[Skill::MAX_RAGE]) {
        damage = damage * _rules->ragePower() / 100;
        owner().add(changes, Skill::RAGE, -rage);
    }
    strike(1 - _owner, damage, changes);
}

void Duel::strike(size_t side, int damage, PlayerChanges& changes) {
    Duelist& target = _duelists[side];
    damage = damage * _rules->blowPower(_turnNumber) / 100 * _duelists[1 - side].blowPower / 100;
    if (target.takeBlow(changes, damage, *_rules))
        _occurrences.push_back({Effect::Occasion::SHIELD_BROKEN, side});
    else
        target.add(changes, Skill::RAGE, 1); // Wounds make angry: who is behind may turn the duel.
}

void Duel::fillGaps(FieldChanges& changes) {
    _field.sink();
    if (_isForeseeing)
        return;
    CellsAdded added;
    for (int i = 0; i < Field::SIZE * Field::SIZE; ++i) {
        const Position cell{i / Field::SIZE, i % Field::SIZE};
        if (_field.at(cell) != Field::NOTHING)
            continue;
        _field.set(cell, 1 + _dice.roll(Rules::KINDS));
        added.cells.emplace_back(cell, _field.at(cell));
    }
    if (!added.cells.empty())
        changes.actions.push_back(std::move(added));
}

Field Duel::newField() {
    Field field;
    do {
        for (int i = 0; i < Field::SIZE * Field::SIZE; ++i)
            field.set({i % Field::SIZE, i / Field::SIZE}, 1 + _dice.roll(Rules::KINDS));
    } while (!field.findGroups().empty() || !field.hasEffectiveSwap());
    return field;
}

} // namespace sandbox::duel
