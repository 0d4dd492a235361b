#pragma once

#include "sandbox/game/duel/Changes.h"

#include <vector>

namespace sandbox::duel {

class Rules;
struct Effect;

/// One of the two, with all that he has at this moment. What changes him is noted for those who watch.
struct Duelist {
    struct Spell {
        SpellKey key;
        int level = 1;
        SpellSkills skills{};
        std::optional<int> castCount{}; ///< So many are left; potions only.
    };
    struct ActiveEffect : LongEffect {
        const Effect* rule = nullptr;
        Skills skills{}; ///< What it changes, with the bonus of who cast it.
    };
    struct DelayedSpell {
        int id = 0; ///< Within the duel.
        SpellKey key;
        int level = 1;
        int turnsLeft = 0;
        Position position;
    };

    int userId = 0;
    Skills skills{};
    std::vector<Spell> spells{};
    std::vector<ActiveEffect> effects{};
    std::vector<DelayedSpell> delayedSpells{};
    bool isInvulnerable = false;
    int blowsOfTurn = 0; ///< What has come through his shield since the turn began.
    int blowPower = 100; ///< In percent. Who teaches holds back, and no skill that the player sees tells of it.

    const Spell* findSpell(const SpellKey& key) const;
    Spell* findSpell(const SpellKey& key) { return const_cast<Spell*>(std::as_const(*this).findSpell(key)); }

    /// So much of it the limits of the skill allow.
    int changeBy(Skill skill, int amount) const;
    void add(PlayerChanges& changes, Skill skill, int amount);
    /// A whole shield takes up to its power of the blow and breaks: then it answers true.
    bool takeBlow(PlayerChanges& changes, int damage, const Rules& rules);
    /// Pain never kills who causes it to himself.
    void sacrifice(PlayerChanges& changes, int health);
    void change(PlayerChanges& changes, Spell& spell, const SpellSkills& delta);

    /// An effect of the same kind ends when a new one comes.
    void takeEffect(PlayerChanges& changes, ActiveEffect effect);
    void loseEffect(PlayerChanges& changes, int longEffectId);
    /// Ends what others have laid on him.
    void loseCurses(PlayerChanges& changes);
    /// A turn less is left; without any, the effect ends.
    void countDown(const ActiveEffect& effect, PlayerChanges& changes, std::vector<LongEffect>& changedEffects);

private:
    void silence(PlayerChanges& changes, int amount);
};

} // namespace sandbox::duel
