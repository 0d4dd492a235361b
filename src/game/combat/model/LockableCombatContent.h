#pragma once

namespace game::combat {

/// What a combat of the campaign can hide, as bits.
struct LockableCombatContent {
    enum {
        SHIELD = 1,
        MANA_BAR = 2,
        SPLASHES_BAR = 4,
        CONSUMABLES = 8,
        SKILL_ATTACK = 16,
        SKILL_HEALING = 32,
        SKILL_WILL = 64,
    };
};

} // namespace game::combat
