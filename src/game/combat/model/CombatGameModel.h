#pragma once

#include "game/combat/model/FieldModel.h"
#include "game/combat/model/PlayersModel.h"

namespace game::combat {

/// What the client knows of the running duel.
///
/// The players stand in it twice. The instant ones take each change when the server tells it: they decide what the user
/// may cast. The lazy ones take it when it has been played: everything shown reads them. The field goes with these.
class CombatGameModel : public platform::Object {
public:
    /// Null when these are not two players, one of them the user, and a whole field.
    static std::shared_ptr<CombatGameModel> createIfSound(const proto::combat::GameInfo& gameInfo);

    int leftPlayerUserId() const { return _lazyPlayers->leftPlayer().userId(); }
    bool isLeftPlayer(int userId) const { return userId == leftPlayerUserId(); }
    InstantPlayersModel& instantPlayers() const { return *_instantPlayers; }
    LazyPlayersModel& lazyPlayers() const { return *_lazyPlayers; }
    FieldModel& field() { return _field; }

    /// Both have entered, and the coin has fallen.
    bool arePlayersReady() const { return _arePlayersReady; }
    void setPlayersReady() { _arePlayersReady = true; }

    /// 0 in a duel between players.
    int pveCombatId() const { return _pveCombatId; }
    bool isPveCombat() const { return _pveCombatId > 0; }
    /// By the place among the user's pure spells, from 0.
    bool isSpellLocked(int spellIndex) const { return (_lockedSpells >> spellIndex & 1) != 0; }
    /// By the bits of `LockableCombatContent`.
    bool isContentLocked(int lockableContentId) const { return (_lockedContent & lockableContentId) != 0; }

protected:
    CombatGameModel(const proto::combat::GameInfo& gameInfo, const proto::combat::PlayerInfo& left,
        const proto::combat::PlayerInfo& right);
    void destroy() override;

private:
    std::shared_ptr<InstantPlayersModel> _instantPlayers;
    std::shared_ptr<LazyPlayersModel> _lazyPlayers;
    FieldModel _field;
    bool _arePlayersReady;
    int _pveCombatId;
    int _lockedSpells = 0;
    int _lockedContent = 0;
};

} // namespace game::combat
