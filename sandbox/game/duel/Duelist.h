#pragma once

#include "sandbox/game/duel/Changes.h"

#include <vector>

namespace sandbox::duel {

/// One of the two, with all that he has at this moment.
struct Duelist {
    struct Spell {
        SpellKey key;
        int level = 1;
        SpellSkills skills{};
        std::optional<int> castCount{}; ///< So many are left; potions only.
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
    std::vector<LongEffect> effects{};
    std::vector<DelayedSpell> delayedSpells{};

    const Spell* findSpell(const SpellKey& key) const {
        for (const auto& spell : spells) {
            if (spell.key == key)
                return &spell;
        }
        return nullptr;
    }
};

} // namespace sandbox::duel
