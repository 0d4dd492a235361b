#pragma once

#include "game/combat/model/CombatAction.h"
#include "game/combat/model/FieldModel.h"
#include "game/combat/model/PhaseData.h"
#include "game/combat/model/PlaybackStep.h"

#include <memory>
#include <optional>
#include <vector>

namespace game::combat {

/// The picture of a duel, as the one who plays the duel back knows it.
///
/// What takes a `PlaybackStep` holds the duel up until the step is completed; all else is only begun. Implemented by a
/// `platform::Object`, which may be disposed at any time.
class ICombatView {
public:
    virtual ~ICombatView() = default;

    // --- As soon as the server says so, while earlier things are still being shown ---

    /// A phase has been announced: unless it lets the user act, he may not from here on. His spell's template and his
    /// chosen cell go too.
    virtual void reactToPhase(bool isLeftPlayerTurn, int phaseId) = 0;
    /// The user's move or anybody's spell has been accepted: no cell is marked any more.
    virtual void clearExcitation() = 0;
    virtual void showEmotion(bool isLeftPlayer, int emotionId) = 0;

    // --- One after another ---

    /// Timer, indicator and what the user may do.
    virtual void applyPhase(const PhaseData& phase) = 0;
    /// Nothing is left to be shown.
    virtual void setActionsAllowed(bool areAllowed) = 0;

    /// The field appears and the coin falls.
    virtual void showCombatStart(int turnOwnerUserId, PlaybackStep step) = 0;
    virtual void showOpponentSwap(Position moved, Position other) = 0;
    /// `popSteps` has one for each field action. Completing that of a pop brings its changes to the shown players.
    virtual void showFieldChanges(int actorUserId, std::shared_ptr<const proto::combat::FieldChanges> changes,
        std::vector<PlaybackStep> popSteps, PlaybackStep step) = 0;
    virtual void showSpell(int actorUserId, const proto::combat::SpellKey& spellKey, PlaybackStep step) = 0;
    /// The effect's changes come to the shown players when the step is completed.
    virtual void showEffectApplied(int actorUserId, std::shared_ptr<const proto::combat::EffectApplied> effect,
        bool bySpellCast, std::optional<Position> position, PlaybackStep step) = 0;
    virtual void showTriggeredEffect(std::shared_ptr<const proto::combat::TriggeredEffect> effect) = 0;
    virtual void showDelayedSpell(int actorUserId, int spellId, int delayedSpellId) = 0;
    virtual void hideDelayedSpell(int actorUserId, int delayedSpellId) = 0;
    virtual void showCombatMessage(std::shared_ptr<const CombatMessageData> message) = 0;
    /// The loser falls.
    virtual void endGame(bool isOpponentDead, PlaybackStep step) = 0;

    // --- When the picture has fallen behind ---

    /// Ends at once what is being shown, the coin too, and forgets what waits to be.
    virtual void skipPlayback() = 0;
    /// The field holds these stones once it has shown what it was told before. It is told so ahead of each of its
    /// changes and when nothing is left: mostly it does already. Stones that differ are exchanged without a word.
    virtual void settleField(const FieldModel& field) = 0;
};

} // namespace game::combat
