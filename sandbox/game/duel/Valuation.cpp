#include "sandbox/game/duel/Valuation.h"

#include <algorithm>
#include <cmath>

namespace sandbox::duel {

namespace {

constexpr double MANA = 0.5;
constexpr double MANA_LINE = 18;  ///< So much comes with a turn that is spent on it…
constexpr double PATIENCE = 0.85; ///< …and each such turn makes what is saved for worth less.
constexpr double RAGE_MARK = 2.5;
constexpr double FULL_RAGE = 3;
constexpr double SHIELD_PIECE = 2.5;
constexpr double WHOLE_SHIELD = 4;
constexpr double CELL = 3.5; ///< That a spell destroys or changes.

// Of a point, for a turn.
constexpr double STUN = -13;
constexpr double PARALYSIS = -10;
constexpr double SILENCE = -5;
constexpr double ATTACK = 0.07;
constexpr double HEALING = 0.03;
constexpr double WILL = 0.04;

double ofMarks(int marks, int most, double mark, double whole) {
    return marks * mark + (marks >= most ? whole : 0);
}

} // namespace

double Valuation::of(const Duel& duel, int userId) {
    if (duel.isOver())
        return duel.winnerId() == userId ? VICTORY : -VICTORY;
    return of(duel.duelist(userId), duel.rules()) - of(duel.opponentOf(userId), duel.rules());
}

double Valuation::of(const Duelist& duelist, const Rules& rules) {
    const Skills& skills = duelist.skills;
    const int health = skills[Skill::HEALTH];
    double worth = health - std::max(0, 30 - health) * 0.4; // The last points are dear.
    worth += ofMana(duelist, rules);
    worth += ofMarks(skills[Skill::RAGE], skills[Skill::MAX_RAGE], RAGE_MARK, FULL_RAGE);
    worth += ofMarks(skills[Skill::SHIELD], skills[Skill::MAX_SHIELD], SHIELD_PIECE, WHOLE_SHIELD);
    for (const auto& effect : duelist.effects) {
        if (effect.turnsLeft < LongEffect::ENDLESS) // The others never change.
            worth += ofEffect(*effect.rule, effect.level, effect.skills, effect.turnsLeft);
    }
    for (const auto& delayed : duelist.delayedSpells)
        worth += ofCast(*rules.findSpell(delayed.key.spellId), delayed.level) * PATIENCE;
    return worth;
}

// The best that can be saved for.
double Valuation::ofMana(const Duelist& duelist, const Rules& rules) {
    const int mana = duelist.skills[Skill::MANA];
    double most = mana * MANA;
    for (const auto& spell : duelist.spells) {
        const auto& level = rules.findSpell(spell.key.spellId)->at(spell.level);
        if (level.prices.empty() || level.prices.front().first != Skill::MANA || spell.key.artikulId != 0)
            continue;
        const int price = level.prices.front().second;
        const double turns = std::max(0, price - mana) / MANA_LINE;
        most = std::max(most, level.worth * std::min(1.0, double(mana) / price) * std::pow(PATIENCE, turns) +
                                  std::max(0, mana - price) * MANA);
    }
    return most;
}

double Valuation::ofCast(const Spell& spell, int level) {
    double worth = 0;
    for (const auto* effect : spell.effects) {
        const auto& rule = effect->at(level);
        const double sum = ofEffect(*effect, level, rule.skills, std::max(1, rule.duration));
        worth += effect->isOnCaster ? sum : -sum;
    }
    for (const auto* effect : spell.fieldEffects)
        worth += CELL * (effect->area.empty() ? 7.0 : double(effect->area.size()));
    return worth;
}

double Valuation::ofEffect(const Effect& effect, int level, const Skills& skills, int turns) {
    if (effect.manner == Effect::Manner::ANSWERING)
        return 0;
    const double worth = skills[Skill::HEALTH] + skills[Skill::MANA] * MANA + skills[Skill::RAGE] * RAGE_MARK +
                         skills[Skill::SHIELD] * SHIELD_PIECE + skills[Skill::ATTACK] * ATTACK +
                         skills[Skill::HEALING] * HEALING + skills[Skill::WILL] * WILL + skills[Skill::STUN] * STUN +
                         skills[Skill::PARALYSIS] * PARALYSIS + effect.at(level).silence * SILENCE;
    return worth * turns;
}

} // namespace sandbox::duel
