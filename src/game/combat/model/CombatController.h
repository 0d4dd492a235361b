#pragma once

#include "game/combat/model/CombatGameModel.h"
#include "game/combat/model/ICombatView.h"
#include "platform/Timer.h"

namespace game::combat {

/// Plays a duel back: what the server reports comes in phases of actions, and they are shown strictly in order, one at
/// a time. When nothing is left, the user may act, or the duel ends.
///
/// Nothing stops it for good. An action whose view is missing, dies or never answers counts as shown, and its changes
/// reach the shown players all the same.
class CombatController : public platform::Object {
public:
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
    void reactToSpellCasted();
    void reactToOpponentEmotion(int emotionId);
    void pushActionToLastPhase(CombatAction action);
    void advanceQueue();

protected:
    CombatController() = default;
    void initInstance() override;
    void destroy() override;

private:
    /// Longer than anything that is ever shown.
    static constexpr int LONGEST_ACTION = 15'000;

    std::shared_ptr<ICombatView> view() const;
    bool playNext();
    void play(CombatAction action);
    void playAction(const CombatAction& action, const ActionPlayerChanges& data);
    void playAction(const CombatAction& action, const ActionStartCombat& data);
    void playAction(const CombatAction& action, const ActionOpponentCellsSwap& data);
    void playAction(const CombatAction& action, const ActionFieldChanges& data);
    void playAction(const CombatAction& action, const ActionSpell& data);
    void playAction(const CombatAction& action, const ActionAddDelayedSpell& data);
    void playAction(const CombatAction& action, const ActionApplyDelayedSpell& data);
    void playAction(const CombatAction& action, const ActionEffectApplied& data);
    void playAction(const CombatAction& action, const ActionTriggeredEffect& data);
    void playAction(const CombatAction& action, const ActionLongEffectChange& data);
    void playAction(const CombatAction& action, const ActionCombatMessage& data);

    std::shared_ptr<CombatGameModel> _model;
    std::weak_ptr<ICombatView> _view;
    PhaseData _currentPhase;
    std::deque<PhaseData> _phasesQueue;
};

} // namespace game::combat
