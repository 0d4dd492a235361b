#pragma once

#include "display/FrameClock.h"
#include "game/combat/model/CombatGameModel.h"
#include "game/combat/model/ICombatView.h"
#include "game/core/ServerRequester.h"

#include <map>

namespace game::combat {

/// Plays a duel back: what the server reports comes in phases of actions, and they are shown strictly in order, one at
/// a time. When nothing is left, the user may act, or the duel ends.
///
/// Nothing stops it for good. An action whose view is missing, dies or never answers counts as shown, and its changes
/// reach the shown players all the same.
class CombatController : public platform::Object {
public:
    using Handler = platform::Callback<void()>;

    /// The turn that is being shown; the one announced last may be ahead of it.
    bool isLeftPlayerTurn() const { return _currentPhase.isLeftPlayerTurn; }

    // --- For the combat that owns it ---

    void setView(const std::shared_ptr<ICombatView>& view);
    /// The view stands and shows the model. It learns where a running duel is.
    void handleViewEntered();
    void startGame(std::shared_ptr<CombatGameModel> model, const proto::combat::GameInfo& gameInfo);

    // --- For whoever hears the server ---

    void reactToNextPhase(int phaseId, int turnOwnerUserId, int remainingMilliseconds, int turnNumber);
    void reactToTurnDone(int actorUserId, Position moved, Position other);
    void reactToSpellCasted(int actorUserId);
    /// The server was asked how all stands, as somebody would see it who came just now: a broken line may have
    /// swallowed what led there.
    void takeOver(std::shared_ptr<CombatGameModel> truth, const proto::combat::GameInfo& gameInfo);
    /// What the server tells does not follow from what we believe: it is asked how all stands, as soon as its answer is
    /// sure to be right.
    void doubt(std::string_view reason);
    void reactToOpponentEmotion(int emotionId);
    void pushActionToLastPhase(CombatAction action);
    /// Plays on if nothing is playing.
    void advanceQueue();
    /// Whole turns wait to be shown.
    bool isFarBehind() const;
    /// What waits is old: it changes the duel without being shown.
    void catchUp();
    /// The duel is decided: when all else has been shown, the loser falls. The handler hears when that is seen.
    void finish(bool isOpponentDead, Handler shown);

    // --- For the user's own moves ---

    /// The user sees it before the server knows of it; the handler takes it back.
    void swap(Position moved, Position other, Handler refused);
    void castSpell(const proto::combat::SpellKey& spellKey, Position position, Handler succeeded, Handler failed);
    void expressEmotion(int emotionId);

protected:
    CombatController() = default;
    void destroy() override;

private:
    static constexpr double PATIENCE = 15; ///< Longer than anything takes to be shown.

    static void reportReady(const CombatGameModel& truth);
    PhaseData makePhase(int phaseId, int turnOwnerUserId, int remainingMilliseconds, int turnNumber) const;
    PhaseData phaseOf(const proto::combat::GameInfo& gameInfo) const;
    void announce(PhaseData phase);
    PhaseData& lastPhase() { return _phasesQueue.empty() ? _currentPhase : _phasesQueue.back(); }
    /// Null when there is none.
    std::shared_ptr<ICombatView> view() const;
    bool isSeen() const;
    template <class Show>
    void show(const Show& show);

    bool playNext();
    bool isBlowToBeTold() const;
    void applyCurrentPhase();
    void handleAllShown();
    /// No event is on its way that an answer from now would hold already.
    bool hasHeardAll();
    void clearDoubt();
    void showEnd();

    void play(CombatAction action);
    PlaybackStep begin(const std::string& source, std::function<void()> shown = {}, double patience = PATIENCE);
    void completeAction(int number);
    void applyToLazyPlayers(const std::string& source, const std::shared_ptr<const PlayersChanges>& changes);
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

    std::shared_ptr<CombatGameModel> _model;
    std::weak_ptr<ICombatView> _view;
    PhaseData _currentPhase;
    std::deque<PhaseData> _phasesQueue;

    /// What is being shown, if anything. Its number tells a late answer from the one that is awaited.
    struct Playing {
        std::string source;
        std::function<void()> shown;
        bool isStriking = false; ///< Stones that burst meanwhile bring something to the players.
    };
    std::optional<Playing> _playing;
    int _playingNumber = 0;
    std::map<int, int> _delayedSpells; ///< The casters of those whose signs are shown, by the ids of these spells.
    int _popsUnderWay = 0;             ///< Stones have burst, and what they bring hasn't reached the players yet.
    display::Scheduled _patience;

    bool _isAdvancing = false;
    bool _mustAdvanceAgain = false;
    bool _isCatchingUp = false;

    /// What the user has done in his turn.
    struct OwnTurn {
        bool isToldByEvent = false; ///< Otherwise events from before it may still be on their way.
        bool isSwapUnanswered = false;
        int castsUntold = 0;
        int questions = 0; ///< How all stands.
    };
    OwnTurn _ownTurn;        ///< The last that was announced.
    bool _isInDoubt = false; ///< Of what we believe of the duel.

    struct End {
        bool isOpponentDead;
        Handler shown;
    };
    std::optional<End> _end;  ///< Once it is decided.
    bool _isEndShown = false; ///< It is the last thing: nothing that comes later changes anything.
};

} // namespace game::combat
