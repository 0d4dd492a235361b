#pragma once

#include "game/combat/model/Position.h"
#include "platform/Events.h"
#include "proto/combat.pb.h"

#include <memory>
#include <utility>
#include <vector>

namespace proto::main::dictionaryData {
class Spell;
}

namespace game::combat {

/// A spell as a pair of ids: its own, and that of the item which brings it.
using SpellViewKey = std::pair<int, int>;

/// Which cells an aimed spell would strike, seen from the one that is pointed at.
struct FieldTemplateData {
    int spellId;
    int effectId;
    std::vector<Position> points;

    std::pair<int, int> key() const { return {spellId, effectId}; }
};

/// Something that a duelist can cast: a spell, a consumable, a rune, a pet. Whether it can be cast now is the client's
/// own judgement; the server decides.
class SpellModel : public platform::EventDispatcher {
public:
    /// Also with each change while it cools down or can't be paid.
    static constexpr std::string_view SPELL_CHANGED = "spellChanged";

    enum Type { TYPE_SPELL = 1, TYPE_CONSUMABLE, TYPE_RUNE, TYPE_LEFT_PLAYER_PET, TYPE_RIGHT_PLAYER_PET };
    enum State {
        STATE_ACTIVE = 1,
        STATE_SILENCE = -1,
        STATE_COOLDOWN = -2,
        STATE_NOT_ENOUGH_USER_SKILLS = -3,
        STATE_OUT_OF_BOUNDS = -4,
    };
    using SpellDic = std::shared_ptr<const proto::main::dictionaryData::Spell>;

    const proto::combat::playerInfo::Spell& spell() const { return _spell; }
    const proto::combat::SpellKey& spellKey() const { return _spell.spell_key(); }
    SpellViewKey viewKey() const { return {spellKey().spell_id(), spellKey().artikul_id()}; }
    Type type() const { return _type; }
    bool isLeftPlayer() const { return _isLeftPlayer; }
    const SpellDic& spellDic() const { return _spellDic; }
    State state() const { return _state; }

    int level() const { return _spell.level(); }
    int cooldownTurnsLeft() const;
    int castCount() const { return _spell.cast_count(); }
    /// The first skill that does not cover the price; 0 when all do.
    int notEnoughUserSkillId() const { return _notEnoughUserSkillId; }
    int requiredSkillCount() const { return _requiredSkillCount; }
    /// Null for a spell that needs no aim.
    const std::shared_ptr<const FieldTemplateData>& fieldTemplateData() const { return _fieldTemplateData; }

    void applyChanges(const proto::combat::playerChanges::SpellChanges& changes);
    void takeOver(proto::combat::playerInfo::Spell spell);
    void updateByPlayersSkills(const std::vector<int>& ownSkills, const std::vector<int>& opponentSkills);

protected:
    SpellModel(proto::combat::playerInfo::Spell spell, Type type, bool isLeftPlayer, SpellDic spellDic)
        : _spell(std::move(spell)), _type(type), _isLeftPlayer(isLeftPlayer), _spellDic(std::move(spellDic)) {}

private:
    int spellSkill(int skillId) const;
    void chooseFieldTemplate(const std::vector<int>& ownSkills, const std::vector<int>& opponentSkills);
    void updateState();

    proto::combat::playerInfo::Spell _spell;
    Type _type;
    bool _isLeftPlayer;
    SpellDic _spellDic;
    State _state = STATE_ACTIVE;
    bool _areBoundsValid = false;
    int _notEnoughUserSkillId = 0;
    int _requiredSkillCount = 0;
    std::shared_ptr<const FieldTemplateData> _fieldTemplateData;
};

} // namespace game::combat
