#pragma once

#include "game/combat/model/SpellModel.h"

#include <map>

namespace game::combat {

/// All that one duelist can cast. What the dictionary does not know is left out.
class SpellsModel {
public:
    using Spells = std::vector<std::shared_ptr<SpellModel>>;

    SpellsModel(const google::protobuf::RepeatedPtrField<proto::combat::playerInfo::Spell>& spells, bool isLeftPlayer);

    /// The avatar's own, in the order in which they are shown.
    const Spells& pureSpells() const { return _pureSpells; }
    const Spells& consumables() const { return _consumables; }
    const Spells& runes() const { return _runes; }
    /// Null without one.
    const std::shared_ptr<SpellModel>& pet() const { return _pet; }

    /// Unless it is known to be locked, too expensive or used up.
    bool canBeCast(const proto::combat::SpellKey& key) const;
    void applyChanges(const google::protobuf::RepeatedPtrField<proto::combat::playerChanges::SpellChanges>& changes);
    void takeOver(const SpellsModel& truth);
    void updateStatesByPlayersSkills(const std::vector<int>& ownSkills, const std::vector<int>& opponentSkills);

private:
    Spells _pureSpells;
    Spells _consumables;
    Spells _runes;
    std::shared_ptr<SpellModel> _pet;
    std::map<SpellViewKey, std::shared_ptr<SpellModel>> _spellsByKey;
};

} // namespace game::combat
