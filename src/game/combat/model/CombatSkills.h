#pragma once

namespace game::combat {

/// The skills of a duelist that the duel shows, by their ids in the server's lists.
struct CombatSkills {
    static constexpr int WILL = 4;
    static constexpr int ATTACK = 5;
    static constexpr int SHIELD = 6;
    static constexpr int MAX_HEALTH = 7;
    static constexpr int HEALING = 8;
    static constexpr int MAX_SHIELD = 9;
    static constexpr int SPLASHES = 12;
    static constexpr int MAX_MANA = 14;
    static constexpr int MANA = 15;
    static constexpr int HEALTH = 16;
    static constexpr int MAX_SPLASHES = 19;
    static constexpr int STUN = 20;
    static constexpr int PARALYSIS = 21;
};

} // namespace game::combat
