#pragma once

#include "game/combat/model/CombatSkills.h"
#include "game/combat/model/LongEffectsModel.h"
#include "game/combat/model/SpellsModel.h"
#include "platform/Events.h"
#include "proto/combat.pb.h"

#include <vector>

namespace game::combat {

/// One duelist. Exists twice, see `CombatGameModel`.
class BasePlayerModel : public platform::EventDispatcher {
public:
    static constexpr std::string_view USER_SKILLS_CHANGED = "userSkillsChanged";
    static constexpr std::string_view IS_PAYING_USER_CHANGED = "isPayingUserChanged";

    int userId() const { return _info.user_id(); }
    const proto::common::UserInfo& userInfo() const { return _info.user_info(); }
    bool isLeftPlayer() const { return _isLeftPlayer; }
    /// As the combat was taken over: a value of `proto::combat::playerInfo::State`.
    int state() const { return _info.state(); }
    const google::protobuf::RepeatedPtrField<proto::common::ArtifactInfoFull>& runes() const { return _info.runes(); }
    /// That were still to strike then.
    const google::protobuf::RepeatedPtrField<proto::combat::playerInfo::DelayedSpell>& delayedSpells() const {
        return _info.delayed_spells();
    }

    /// By `CombatSkills`; 0 for what the server never told.
    int getUserSkillValue(int skillId) const;
    const std::vector<int>& userSkills() const { return _userSkills; }
    int lastSkillActionFlags() const { return _lastSkillActionFlags; }

    bool isPayingUser() const { return _isPayingUser; }
    void setPayingUser(bool isPaying);

    virtual void applyChanges(const proto::combat::PlayerChanges& changes);
    /// Takes over what is different among those that the duel shows, and answers its ids.
    std::vector<int> takeOverSkills(const std::vector<int>& skills);

protected:
    BasePlayerModel(const proto::combat::PlayerInfo& info, bool isLeftPlayer)
        : _info(info), _isLeftPlayer(isLeftPlayer), _userSkills(info.user_skills().begin(), info.user_skills().end()) {}

    void changeSkills(const google::protobuf::RepeatedField<int>& delta);

private:
    proto::combat::PlayerInfo _info;
    bool _isLeftPlayer;
    std::vector<int> _userSkills;
    int _lastSkillActionFlags = 0;
    bool _isPayingUser = false;
};

/// A duelist as the server knows him now. Holds what he can cast.
class InstantPlayerModel : public BasePlayerModel {
public:
    const SpellsModel& spells() const { return _spells; }

    void applyChanges(const proto::combat::PlayerChanges& changes) override;
    void takeOver(const InstantPlayerModel& truth);
    /// The sums of all changes are what the server says. If not, one of them was lost: what it said last holds, and the
    /// ids of those skills are answered. To be asked once all of a server event has been applied.
    std::vector<int> correctDesync();
    void updateSpellsModelByPlayerSkills(const InstantPlayerModel& opponent) {
        _spells.updateStatesByPlayersSkills(userSkills(), opponent.userSkills());
    }

protected:
    InstantPlayerModel(const proto::combat::PlayerInfo& info, bool isLeftPlayer)
        : BasePlayerModel(info, isLeftPlayer), _spells(info.spells(), isLeftPlayer) {}

private:
    SpellsModel _spells;
    /// The sums as the server told them with each change of the present event.
    std::vector<std::vector<int>> _toldSkills;
    bool _isSumMissing = false;
};

/// A duelist as he is shown. Holds what lies on him.
class LazyPlayerModel : public BasePlayerModel {
public:
    LongEffectsModel& longEffects() const { return *_longEffects; }

    void applyChanges(const proto::combat::PlayerChanges& changes) override;
    void applyTriggeredEffect(const proto::combat::TriggeredEffect& effect);

protected:
    LazyPlayerModel(const proto::combat::PlayerInfo& info, bool isLeftPlayer);
    void destroy() override;

private:
    std::shared_ptr<LongEffectsModel> _longEffects;
};

} // namespace game::combat
