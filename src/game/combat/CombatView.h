#pragma once

#include "game/combat/SpellSelection.h"
#include "game/combat/animation/AnimationsController.h"
#include "game/combat/animation/CombatStateIndicator.h"
#include "game/combat/animation/CombatStateTimer.h"
#include "game/combat/model/CombatController.h"
#include "game/combat/model/ICombatView.h"
#include "game/combat/players/PlayersView.h"
#include "game/combat/speech/EmotionsContainer.h"
#include "game/combat/speech/ScriptTextContainer.h"
#include "game/combat/speech/SpeechBubbleContainer.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

class CombatCoin3D;
class CombatPveTutorialView;

/// All of a duel on the screen: the field between the two players, the player's spells, and what happens above them.
/// The combat's controller plays its actions into it, one after the other.
///
/// Made by the combat screen. Follows the state of the current combat and fills itself when the game starts.
class CombatView : public toolkit::SimpleGroup, public ICombatView {
public:
    static constexpr int WIDTH = 1000;
    static constexpr int HEIGHT = 768;

    const std::shared_ptr<PlayersView>& playersView() const { return _playersView; }
    // Null before the game starts.
    const std::shared_ptr<CombatField>& fieldView() const { return _fieldView; }
    const std::shared_ptr<SpellsView>& spellsView() const { return _spellsView; }
    const std::shared_ptr<CombatHintContainer>& combatHintContainer() const { return _combatHintContainer; }
    const std::shared_ptr<FieldTemplatesManager>& fieldTemplates() const { return _fieldTemplates; }

    /// The player wants to see no emotions of his opponent.
    bool isOpponentMuted() const { return _isOpponentMuted; }
    void setOpponentMuted(bool isMuted) { _isOpponentMuted = isMuted; }

    /// The spell that was tapped, its hint and its aim are given up.
    void deselectSpell();

    // --- For the one who plays the duel back ---

    void reactToPhase(bool isLeftPlayerTurn, int phaseId) override;
    void clearExcitation() override;
    void showEmotion(bool isLeftPlayer, int emotionId) override;

    void applyPhase(const PhaseData& phase) override;
    void setActionsAllowed(bool areAllowed) override;

    void showCombatStart(int turnOwnerUserId, PlaybackStep step) override;
    void showOpponentSwap(Position moved, Position other) override;
    void showFieldChanges(int actorUserId, std::shared_ptr<const proto::combat::FieldChanges> changes,
        std::vector<PlaybackStep> popSteps, PlaybackStep step) override;
    void showSpell(int actorUserId, const proto::combat::SpellKey& spellKey, PlaybackStep step) override;
    void showEffectApplied(int actorUserId, std::shared_ptr<const proto::combat::EffectApplied> effect,
        bool bySpellCast, std::optional<Position> position, PlaybackStep step) override;
    void showTriggeredEffect(std::shared_ptr<const proto::combat::TriggeredEffect> effect) override;
    void showDelayedSpell(int actorUserId, int spellId, int delayedSpellId) override;
    void hideDelayedSpell(int actorUserId, int delayedSpellId) override;
    void showCombatMessage(std::shared_ptr<const CombatMessageData> message) override;
    void endGame(bool isOpponentDead, PlaybackStep step) override;

    void skipPlayback() override;
    void settleField(const FieldModel& field) override;

protected:
    CombatView() = default;
    void initInstance() override;
    void createChildren() override;
    void destroy() override;

private:
    void handleCombatState();
    void enterGame();
    void addGameViews();
    void setPoints();
    void showField();
    void handleSwap(Position moved, Position other);
    void expressEmotion(int emotionId);
    void showHint();
    void highlightTurn();

    void finishEffect(const AnimationEffectData& data, const PlaybackStep& step);
    void releaseMessages(const AnimationEffectData& shown);
    void addMessage(const std::shared_ptr<const CombatMessageData>& message);
    void destroyAnimations();

    bool isLeftPlayer(int userId) const { return _model && _model->isLeftPlayer(userId); }

    std::shared_ptr<PlayersView> _playersView;
    std::shared_ptr<CombatStateTimer> _stateTimer;
    std::shared_ptr<CombatStateIndicator> _stateIndicator;
    std::shared_ptr<SmartDisplayObjectContainer> _animationsContainer;
    std::shared_ptr<SpeechBubbleContainer> _speechBubbleContainer;
    std::shared_ptr<ScriptTextContainer> _scriptTextContainer;
    std::shared_ptr<EmotionsContainer> _emotionsContainer;

    std::shared_ptr<CombatField> _fieldView;
    std::shared_ptr<SpellsView> _spellsView;
    std::shared_ptr<toolkit::SimpleGroup> _emotionsButtonsContainer; ///< Only in a duel between players.
    std::shared_ptr<HintPointerSwipe> _hintPointer;
    std::shared_ptr<CombatHintContainer> _combatHintContainer;
    std::shared_ptr<CombatPveTutorialView> _combatPveTutorial; ///< Only in the campaign.

    std::shared_ptr<CombatGameModel> _model;
    std::shared_ptr<AnimationsController> _animationsController; ///< Null after the end of the game.
    std::shared_ptr<FieldTemplatesManager> _fieldTemplates;
    std::shared_ptr<SpellSelection> _spellSelection;
    std::shared_ptr<CombatController> _controller;

    bool _isOpponentMuted = false;
    /// They are said when an effect of this id has been seen.
    std::map<int, std::vector<std::shared_ptr<const CombatMessageData>>> _messagesWaitingForCompletedEffects;
    std::weak_ptr<CombatCoin3D> _coin;
    std::vector<display::Scheduled> _startSteps; ///< Of the first turn's toss.
};

} // namespace game::combat
