#pragma once

#include "sandbox/game/duel/Field.h"
#include "sandbox/game/duel/Skills.h"

#include <limits>
#include <utility>
#include <vector>

// What spells and their effects do, as their records say.
namespace sandbox::duel {

/// Between which skills something works.
struct Bounds {
    struct Bound {
        Skill skill;
        int lower = std::numeric_limits<int>::min();
        int upper = std::numeric_limits<int>::max();
    };
    bool isOfCaster = false; ///< His skills count, else those of the opponent.
    std::vector<Bound> bounds{};

    bool areMet(const Skills& caster, const Skills& opponent) const {
        for (const auto& bound : bounds) {
            const int value = (isOfCaster ? caster : opponent)[bound.skill];
            if (value < bound.lower || value > bound.upper)
                return false;
        }
        return true;
    }
};

/// What changes the skills of a duelist.
struct Effect {
    enum class Manner {
        INSTANT,
        LASTING,   ///< Its changes are taken back when it ends.
        PERIODIC,  ///< It acts whenever a turn of its bearer begins.
        ANSWERING, ///< It acts whenever its occasion comes.
    };
    /// What happens to its bearer.
    enum class Occasion { NONE, FIVE_IN_ROW, SHIELD_BROKEN, SPELL_CAST };
    struct Level {
        Skills skills{};
        int duration = 0;         ///< In turns of its bearer.
        int silence = 0;          ///< Above 0: the bearer's spells can't be cast.
        bool isCleansing = false; ///< It ends what the opponent has laid on its bearer.
    };

    int id = 0;
    Manner manner = Manner::INSTANT;
    Occasion occasion = Occasion::NONE;
    bool isOnCaster = false; ///< Else on the opponent.
    std::vector<Level> levels{};

    const Level& at(int level) const { return levels[size_t(level) - 1]; }
};

/// What changes the field.
struct FieldEffect {
    int id = 0;
    std::vector<Position> area{}; ///< As offsets from the cell that is aimed at; empty when it isn't aimed.
    int from = Field::NOTHING;    ///< Not aimed, it takes all cells of this kind.
    int to = Field::NOTHING;      ///< What they become; else they are destroyed, for the good of the caster.
    Bounds bounds{};
};

struct Spell {
    struct Level {
        SpellSkills skills{};
        std::vector<std::pair<Skill, int>> prices{};
        Bounds bounds{};
        double worth = 0; ///< Of a cast, about, in points of health.
    };

    int id = 0;
    bool isPassive = false;       ///< A rune or a gift: it works from the beginning and can't be cast.
    bool isConsumed = false;      ///< Each cast takes one thing.
    bool isStartingTired = false; ///< The duel begins with its cooldown.
    std::vector<Level> levels{};
    std::vector<const Effect*> effects{};
    std::vector<const FieldEffect*> fieldEffects{};

    const Level& at(int level) const { return levels[size_t(level) - 1]; }
    /// The effect that has to be aimed now; null when none has.
    const FieldEffect* findAimed(const Skills& caster, const Skills& opponent) const {
        for (const auto* effect : fieldEffects) {
            if (!effect->area.empty() && effect->bounds.areMet(caster, opponent))
                return effect;
        }
        return nullptr;
    }
};

} // namespace sandbox::duel
