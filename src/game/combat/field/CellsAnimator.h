#pragma once

#include "game/combat/field/CellsManager.h"
#include "game/combat/field/FieldActionData.h"
#include "toolkit/display/SmartSprite.h"

namespace game::combat {

/// Moves the stones of the field. Each step tells how many seconds it takes until the next one may begin.
class CellsAnimator : public platform::Object {
public:
    /// The new stones fall in from above.
    double dropIn(const FieldModel& field);
    /// All stones fall out below.
    double dropOut();
    double swap(Position moved, Position other);
    /// Back to where they were, if both still stand where the swap has brought them.
    double returnSwap();
    double pop(const FieldPops& action);
    double addCells(const proto::combat::fieldChanges::fieldAction::CellsAdded& added);
    double changeCells(const proto::combat::fieldChanges::fieldAction::CellsChanged& changed);

    /// All stand still at their places, and what burst stones bring is there.
    void finish();
    /// Stones that are others, missing or too many are exchanged without a word.
    void settle(const FieldModel& field);

protected:
    CellsAnimator(std::shared_ptr<CellsManager> cells, std::shared_ptr<display::Container> appearLayer,
        std::shared_ptr<display::Container> activeLayer, std::shared_ptr<display::Container> destroyEffectLayer)
        : _cells(std::move(cells)), _appearLayer(std::move(appearLayer)), _activeLayer(std::move(activeLayer)),
          _destroyEffectLayer(std::move(destroyEffectLayer)) {}

private:
    void completePops(size_t count);
    double moveCellsToTheirPositions();
    void exchange(const std::shared_ptr<CellView>& upper, const std::shared_ptr<CellView>& lower, double seconds,
        double swapProgress);

    std::shared_ptr<CellsManager> _cells;
    std::shared_ptr<display::Container> _appearLayer;
    std::shared_ptr<display::Container> _activeLayer;
    std::shared_ptr<display::Container> _destroyEffectLayer;

    std::vector<PlaybackStep> _popSteps; ///< Of stones that have burst; what they bring is still on its way.
    struct {
        std::weak_ptr<CellView> moved;
        std::weak_ptr<CellView> other;
        Position movedTo;
        Position otherTo;
    } _lastSwap;
};

} // namespace game::combat
