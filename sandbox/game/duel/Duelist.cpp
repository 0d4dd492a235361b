#include "sandbox/game/duel/Duelist.h"

#include "sandbox/game/duel/Rules.h"
#include "sandbox/game/duel/SpellRules.h"

#include <algorithm>
#include <functional>

namespace sandbox::duel {

namespace {

PlayerChange& changeOf(PlayerChanges& changes, const Duelist& duelist) {
    const auto found = std::ranges::find(changes, duelist.userId, &PlayerChange::userId);
    if (found != changes.end())
        return *found;
    PlayerChange& change = changes.emplace_back();
    change.userId = duelist.userId;
    change.current = duelist.skills;
    return change;
}

// What fills up has a limit, the other skills grow and shrink as they like.
std::optional<Skill> limitOf(Skill skill) {
    switch (skill) {
    case Skill::HEALTH:
        return Skill::MAX_HEALTH;
    case Skill::MANA:
        return Skill::MAX_MANA;
    case Skill::RAGE:
        return Skill::MAX_RAGE;
    case Skill::SHIELD:
        return Skill::MAX_SHIELD;
    default:
        return std::nullopt;
    }
}

} // namespace

const Duelist::Spell* Duelist::findSpell(const SpellKey& key) const {
    const auto found = std::ranges::find(spells, key, &Spell::key);
    return found == spells.end() ? nullptr : &*found;
}

int Duelist::changeBy(Skill skill, int amount) const {
    if (skill == Skill::HEALTH && isInvulnerable)
        amount = std::max(amount, 0);
    const auto limit = limitOf(skill);
    return limit ? std::clamp(skills[skill] + amount, 0, skills[*limit]) - skills[skill] : amount;
}

void Duelist::add(PlayerChanges& changes, Skill skill, int amount) {
    const int possible = changeBy(skill, amount);
    if (possible == 0)
        return;
    skills[skill] += possible;
    PlayerChange& change = changeOf(changes, *this);
    change.delta[skill] += possible;
    change.current = skills;
    if (skill == Skill::HEALTH && skills[skill] == 0)
        change.excess = possible - amount;
}

bool Duelist::takeBlow(PlayerChanges& changes, int damage, const Rules& rules) {
    const int shield = skills[Skill::SHIELD];
    const bool isWhole = shield > 0 && shield >= skills[Skill::MAX_SHIELD];
    if (isWhole)
        add(changes, Skill::SHIELD, -shield);
    const int fullHealth = skills[Skill::MAX_HEALTH];
    const int felt = rules.woundsOfTurn(blowsOfTurn, fullHealth);
    blowsOfTurn += std::max(0, damage - (isWhole ? rules.shieldPower() : 0));
    add(changes, Skill::HEALTH, felt - rules.woundsOfTurn(blowsOfTurn, fullHealth));
    return isWhole;
}

void Duelist::sacrifice(PlayerChanges& changes, int health) {
    add(changes, Skill::HEALTH, -std::min(health, skills[Skill::HEALTH] - 1));
}

void Duelist::change(PlayerChanges& changes, Spell& spell, const SpellSkills& delta) {
    std::ranges::transform(spell.skills, delta, spell.skills.begin(), std::plus());
    changeOf(changes, *this).spells.push_back({.key = spell.key, .delta = delta, .castCount = spell.castCount});
}

void Duelist::takeEffect(PlayerChanges& changes, ActiveEffect effect) {
    // What is cast again begins anew. Runes of a kind add up.
    const auto same = std::ranges::find(effects, effect.effectId, &LongEffect::effectId);
    if (same != effects.end() && effect.turnsLeft < LongEffect::ENDLESS)
        loseEffect(changes, same->id);

    changeOf(changes, *this).addedEffects.push_back(effect);
    if (effect.rule->manner == Effect::Manner::LASTING)
        effect.skills.forEach([&](Skill skill, int amount) { add(changes, skill, amount); });
    silence(changes, effect.rule->at(effect.level).silence);
    effects.push_back(std::move(effect));
}

void Duelist::loseEffect(PlayerChanges& changes, int longEffectId) {
    const auto found = std::ranges::find(effects, longEffectId, &LongEffect::id);
    const ActiveEffect effect = std::move(*found);
    effects.erase(found);

    changeOf(changes, *this).removedEffects.push_back(longEffectId);
    if (effect.rule->manner == Effect::Manner::LASTING)
        effect.skills.forEach([&](Skill skill, int amount) { add(changes, skill, -amount); });
    silence(changes, -effect.rule->at(effect.level).silence);
}

void Duelist::loseCurses(PlayerChanges& changes) {
    const auto all = effects;
    for (const auto& effect : all) {
        if (effect.casterId != userId)
            loseEffect(changes, effect.id);
    }
}

void Duelist::countDown(const ActiveEffect& effect, PlayerChanges& changes, std::vector<LongEffect>& changedEffects) {
    if (effect.turnsLeft == 1) {
        loseEffect(changes, effect.id);
    } else if (effect.turnsLeft > 1 && effect.turnsLeft < LongEffect::ENDLESS) {
        auto& present = *std::ranges::find(effects, effect.id, &LongEffect::id);
        --present.turnsLeft;
        changedEffects.push_back(present);
    }
}

// Things go on working.
void Duelist::silence(PlayerChanges& changes, int amount) {
    SpellSkills delta;
    delta[SpellSkill::SILENCE] = amount;
    for (auto& spell : spells) {
        if (amount != 0 && spell.key.artikulId == 0)
            change(changes, spell, delta);
    }
}

} // namespace sandbox::duel
