#pragma once

#include "sandbox/game/duel/Duelist.h"

#include <array>
#include <memory>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

namespace proto {
struct Dictionary;
}

namespace sandbox::duel {

/// The content that a duel is played with lacks something, or contradicts itself.
class RulesError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The numbers of the game, from the records that the client reads too. Made once for all duels, it never changes.
class Rules {
public:
    /// Kinds of cells that lie on the field.
    enum Kind { MANA = 1, RAGE, SHIELD, ATTACK, HEALTH };
    static constexpr int KINDS = 5;

    /// What a modifying effect does at one level.
    struct EffectLevel {
        Skills skills{};
    };
    struct Effect {
        int id = 0;
        bool isOnCaster = false;
        std::vector<EffectLevel> levels{};

        const EffectLevel& at(int level) const { return levels[size_t(level) - 1]; }
    };
    struct SpellLevel {
        SpellSkills skills{};
        std::vector<std::pair<Skill, int>> prices{};
    };
    struct Spell {
        int id = 0;
        std::vector<SpellLevel> levels{};
        std::vector<const Effect*> effects{};

        const SpellLevel& at(int level) const { return levels[size_t(level) - 1]; }
    };

    explicit Rules(const proto::Dictionary& dictionary);

    /// What so many cells of a kind bring, before anybody's skills count.
    int gain(Kind kind, int cells) const;
    const Spell* findSpell(int id) const;

    /// Somebody of the `monsters`: 1 to 6 are the avatars as they begin, others are met in the campaign.
    Duelist duelist(int monsterId, int userId) const;

private:
    std::array<std::vector<int>, KINDS> _gains; ///< For 3, 4, 5 cells.
    std::unordered_map<int, Effect> _effects;
    std::unordered_map<int, Spell> _spells;
    std::unordered_map<int, Duelist> _duelists;
};

} // namespace sandbox::duel
