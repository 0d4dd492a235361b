#pragma once

#include "display/FrameClock.h"
#include "game/combat/field/CellsAnimator.h"
#include "game/combat/field/HintPointerSwipe.h"
#include "game/combat/field/SwapInput.h"
#include "game/combat/model/PlayerModel.h"
#include "game/ui/GameImage.h"

#include <deque>

namespace game::combat {

class AnimationsController;

/// The 6 x 6 stones of the duel. Takes the player's swap and shows it at once; plays back what the server says about
/// the field, strictly one thing after the other. It never decides what a swap brings.
class CombatField : public toolkit::SmartDisplayObjectContainer {
public:
    static constexpr int SIZE = CellView::SIZE * FieldModel::NUM_COLUMNS;

    /// A touch while it is not the player's turn.
    static constexpr std::string_view EVENT_TOUCHED_ON_ENEMY_TURN = "touchedOnEnemyTurn";
    static constexpr std::string_view EVENT_CELLS_POPPED = "cellsPopped";
    /// All stones have come, at the start or after a refill.
    static constexpr std::string_view EVENT_FIELD_FILLED = "fieldFilled";

    /// It appears with these stones. The shown player tells when he is paralysed. The handler asks the server for each
    /// swap of the player; if that is refused, `returnSwap` takes it back.
    void startGame(const FieldModel& field, LazyPlayerModel& player,
        const std::shared_ptr<AnimationsController>& animations, const std::shared_ptr<HintPointerSwipe>& hintPointer,
        SwapInput::SwapHandler swapHandler);
    /// It fades and is gone.
    void endGame();

    void addFieldAction(FieldActionData action);
    /// `popSteps` has one for each action of the changes.
    void showFieldChanges(std::shared_ptr<const proto::combat::FieldChanges> changes,
        const std::vector<PlaybackStep>& popSteps, PlaybackStep step);
    void returnSwap() { addFieldAction(FieldSwapReturn()); }

    /// Ends at once what is being shown, and forgets what waits.
    void skipPlayback();
    /// What the stones are once all that waits has been shown.
    void settle(const FieldModel& field);

    /// The player may act now.
    void setActive(bool isActive);
    /// Shows a swap that is possible, as soon as the player can make one.
    void showHint();
    void hideHint();
    /// What the player has chosen is given up.
    void deselect() { _input->cancel(); }
    /// A spell is being aimed at it: the stones take no touches, and no swap is shown.
    void setAiming(bool isAiming);

    /// A stone can be dragged only between these two places.
    void setPossibleRegion(Position from, Position to) { _input->setPossibleRegion(from, to); }
    void resetPossibleRegion() { _input->resetPossibleRegion(); }

    /// A swap can be made right now.
    bool canSwap() const { return _input->isEnabled(); }
    bool started() const { return _isStarted; }
    bool fieldFilled() const { return _isFilled; }
    bool fieldParalysis() const { return _isParalysed; }
    CellsManager& cells() const { return *_cells; }
    /// Shows only what lies on the field: stones that come and go, and the glow of templates.
    const std::shared_ptr<toolkit::SmartSprite>& cellsAppearContainer() const { return _cellsAppearContainer; }

protected:
    CombatField() = default;
    void createChildren() override;
    void destroy() override;

private:
    void playNext();
    void finishQueue();
    void updateInput();
    void setFilled();

    // What each action shows. Tells after how many seconds the next one may begin.
    double play(const FieldStart& start);
    double play(const FieldFill& fill);
    double play(const FieldTurn& turn);
    double play(const FieldSwap& swap);
    double play(const FieldSwapReturn& swap);
    double play(const FieldPops& pops);
    double play(const FieldNewCells& added);
    double play(const FieldChangedCells& changed);
    double play(const FieldRefill& refill);
    double play(const FieldMatch5& match);
    double play(const FieldChangesEnd& end);
    double play(const FieldEnd& end);
    double play(const FieldSettle& settle);

    void handleSwap(Position moved, Position other);
    void handleShadeTouch(display::TouchEvent& event);
    void handleUserSkillsChanged();

    std::shared_ptr<toolkit::SmartSprite> _cellsAppearContainer;
    std::shared_ptr<SmartDisplayObjectContainer> _cellsActiveContainer;
    std::shared_ptr<SmartDisplayObjectContainer> _cellsDestroyEffectContainer;
    std::shared_ptr<ui::GameImage> _opponentTurnCap;

    std::shared_ptr<CellsManager> _cells;
    std::shared_ptr<CellsAnimator> _animator;
    std::shared_ptr<SwapInput> _input;
    SwapInput::SwapHandler _swapHandler;
    std::shared_ptr<LazyPlayerModel> _player;
    std::weak_ptr<AnimationsController> _animations;
    std::shared_ptr<HintPointerSwipe> _hintPointer;

    std::deque<FieldActionData> _actions;
    bool _isPlaying = false;
    display::Scheduled _next;

    bool _isStarted = false;
    bool _isFilled = false;
    bool _isActive = false;
    bool _isParalysed = false;
    bool _isAiming = false;
    bool _needShowHint = false;
    bool _isEnding = false;
    bool _isSwapPending = false; ///< The player's own one waits for the server's answer.
};

} // namespace game::combat
