#pragma once

#include "game/combat/model/CombatPlayback.h"
#include "game/combat/model/CombatRequester.h"
#include "game/combat/model/PhaseData.h"

#include <map>

namespace game::combat {

/// Turns what the server reports into what is seen: it comes in phases of actions, and they are played strictly in
/// order. When nothing is left, the user may act, or the duel ends.
///
/// Whether an action could be shown or not, its changes reach the shown players.
class CombatController : public platform::Object {
public:
    using Handler = platform::Callback<void()>;

    /// For the user's own moves, and for whoever doubts.
    const std::shared_ptr<CombatRequester>& requester() const { return _requester; }
    /// The turn that is being shown; the one announced last may be ahead of it.
    bool isLeftPlayerTurn() const { return _currentPhase.isLeftPlayerTurn; }

    // --- For the combat that owns it ---

    void setView(const std::shared_ptr<ICombatView>& view) { _playback->setView(view); }
    /// The view stands and shows the model. It learns where a running duel is.
    void handleViewEntered() { catchUp(); }
    void startGame(std::shared_ptr<CombatGameModel> model, const proto::combat::GameInfo& gameInfo);

    // --- For whoever hears the server ---

    void reactToNextPhase(int phaseId, int turnOwnerUserId, int remainingMilliseconds, int turnNumber);
    void reactToTurnDone(int actorUserId, Position moved, Position other);
    void reactToSpellCasted(int actorUserId);
    /// The server was asked how all stands, as somebody would see it who came just now: a broken line may have
    /// swallowed what led there.
    void takeOver(const proto::combat::GameInfo& gameInfo);
    void reactToOpponentEmotion(int emotionId);
    void pushActionToLastPhase(CombatAction action);
    /// Plays on if nothing is playing.
    void advanceQueue() { _playback->advance(); }
    /// Whole turns wait to be shown.
    bool isFarBehind() const;
    /// What waits is old: it changes the duel without being shown.
    void catchUp();
    /// The duel is decided: when all else has been shown, the loser falls. The handler hears when that is seen.
    void finish(bool isOpponentDead, Handler shown);

protected:
    CombatController() = default;
    void initInstance() override;
    void destroy() override;

private:
    bool isUnderWay() const { return _model && !_isEndShown; }
    PhaseData makePhase(int phaseId, int turnOwnerUserId, int remainingMilliseconds, int turnNumber) const;
    PhaseData phaseOf(const proto::combat::GameInfo& gameInfo) const;
    void announce(PhaseData phase, bool isToldByEvent);
    PhaseData& lastPhase() { return _phasesQueue.empty() ? _currentPhase : _phasesQueue.back(); }

    bool playNext();
    bool isBlowToBeTold() const;
    void applyCurrentPhase();
    void handleAllShown();
    void showEnd();

    void play(CombatAction action);
    PlaybackStep makePopStep(const std::string& source, const std::shared_ptr<const PlayersChanges>& changes);

    // Each begins its step before it is shown; what begins none is complete at once.
    void playAction(const CombatAction& action, const ActionPlayerChanges& data);
    void playAction(const CombatAction& action, const ActionStartCombat& data);
    void playAction(const CombatAction& action, const ActionCellsSwap& data);
    void playAction(const CombatAction& action, const ActionFieldChanges& data);
    void playAction(const CombatAction& action, const ActionSpell& data);
    void playAction(const CombatAction& action, const ActionAddDelayedSpell& data);
    void playAction(const CombatAction& action, const ActionApplyDelayedSpell& data);
    void playAction(const CombatAction& action, const ActionEffectApplied& data);
    void playAction(const CombatAction& action, const ActionTriggeredEffect& data);
    void playAction(const CombatAction& action, const ActionLongEffectChange& data);
    void playAction(const CombatAction& action, const ActionCombatMessage& data);
    void playAction(const CombatAction& action, const ActionTakeOver& data);

    std::shared_ptr<CombatPlayback> _playback;
    std::shared_ptr<CombatRequester> _requester;
    std::shared_ptr<CombatGameModel> _model;
    PhaseData _currentPhase;
    std::deque<PhaseData> _phasesQueue;
    std::map<int, int> _delayedSpells; ///< The casters of those whose signs are shown, by the ids of these spells.
    int _popsUnderWay = 0;             ///< Stones have burst, and what they bring hasn't reached the players yet.
    bool _isStriking = false;          ///< Stones that burst in what is playing bring something to the players.

    struct End {
        bool isOpponentDead;
        Handler shown;
    };
    std::optional<End> _end;  ///< Once it is decided.
    bool _isEndShown = false; ///< It is the last thing: nothing that comes later changes anything.
};

} // namespace game::combat
