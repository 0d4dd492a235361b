#pragma once

#include "sandbox/game/duel/Duelist.h"
#include "sandbox/game/duel/SpellRules.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

namespace proto {
struct Dictionary;
}

namespace sandbox::duel {

/// The content that duels are played with lacks something, or says what the rules don't know.
class RulesError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// How a duel begins, where that is not left to chance.
struct Opening {
    std::optional<Field> field{};
    int firstUserId = 0;
    int firstMana = 0; ///< More than who moves first usually has.
    bool hasShields = true;
    bool hasMana = true;
    bool hasRage = true;
};

/// What waits for a player in a combat of the campaign.
struct CampaignCombat {
    Duelist opponent{}; ///< His user id has a `bot_users` record with his name.
    int avatarId = 0;   ///< His look.
    int level = 1;      ///< How well he plays: `Opponent::strengthOf`.
    Opening opening{};
};

/// The numbers of the game, from the records that the client reads too. Made once for all duels, it never changes.
class Rules {
public:
    /// Kinds of cells that lie on the field.
    enum Kind { MANA = 1, RAGE, SHIELD, ATTACK, HEALTH };
    static constexpr int KINDS = 5;

    explicit Rules(const proto::Dictionary& dictionary);
    Rules(const Rules&) = delete; // What lies in it points to each other.

    /// What a line of so many cells brings, before anybody's skills count.
    int gainOfLine(Kind kind, int cells) const;
    /// What they bring when a spell destroys them.
    int gainOfCells(Kind kind, int cells) const { return gainOfLine(kind, 3) * cells / 3; }
    /// An amount with the bonus that a skill gives: attack, healing, will.
    int withBonus(int amount, Skill skill, const Skills& skills) const;
    /// How much harder the blow is that rage has gathered for, in percent.
    int ragePower() const { return _ragePower; }
    /// So much of a blow a whole shield takes.
    int shieldPower() const { return _shieldPower; }
    /// What all blows of a turn take together: beyond a part of the full health they hurt only half.
    int woundsOfTurn(int blows, int fullHealth) const;
    /// How hard blows are in a turn, in percent: a long duel becomes ever fiercer, and so it ends.
    int blowPower(int turnNumber) const { return 100 + std::max(0, turnNumber - _calmTurns) * _fierceness; }
    /// Mana for who moves second.
    int secondMana() const { return _secondMana; }

    /// Null when there is none.
    const Spell* findSpell(int id) const;

    /// Somebody of the `monsters`, fresh and with all of his spells. A cult's id gives its avatar as a
    /// newcomer plays it.
    Duelist duelist(int monsterId, int userId) const;
    CampaignCombat campaignCombat(int combatId, int userId) const;
    /// Makes of a beginner what somebody with this rating has become.
    void grow(Duelist& duelist, int rating) const;
    /// Gives him a rune, a pet or some potions, before the duel begins. What has no spell is left out.
    void equip(Duelist& duelist, int artikulId, int level = 1, int count = 1) const;

private:
    struct Bonus {
        double ofPoint = 0;
        double usualPoints = 0; ///< With so many all is as the rules say.
    };
    struct Thing {
        int spellId;
        Skills skills; ///< That its bearer has more for each level of it.
    };

    void readEffects(const proto::Dictionary& dictionary);
    void readSpells(const proto::Dictionary& dictionary);
    void readDuelists(const proto::Dictionary& dictionary);
    void readCampaign(const proto::Dictionary& dictionary);

    std::array<std::vector<int>, KINDS> _gains; ///< For 3, 4, 5 cells.
    int _ragePower = 0;
    int _shieldPower = 0;
    int _toughness = 0;
    int _calmTurns = 0;
    int _fierceness = 0; ///< Percent that each turn after them adds.
    int _secondMana = 0;
    std::vector<int> _growth; ///< In a thousand points of rating: skills, health, levels of spells.
    std::array<Bonus, Skills::COUNT> _bonuses{};
    std::unordered_map<int, Effect> _effects;
    std::unordered_map<int, FieldEffect> _fieldEffects;
    std::unordered_map<int, Spell> _spells;
    std::unordered_map<int, Duelist> _duelists;
    std::unordered_map<int, CampaignCombat> _campaign;
    std::unordered_map<int, Thing> _things; ///< By artikul.
};

} // namespace sandbox::duel
