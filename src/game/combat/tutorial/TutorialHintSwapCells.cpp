#include "game/combat/tutorial/TutorialHintSwapCells.h"

namespace game::combat {

void TutorialHintSwapCells::teach() {
    parameters().requireAll();
    say();
    const auto coordinate = [this](size_t index) { return parameters().number(index, 0, 5); };
    const Position one{coordinate(1), coordinate(2)};
    const Position other{coordinate(3), coordinate(4)};
    const auto& field = combatView().fieldView();
    swapper().bringObjectToFront(field);

    field->cells().setCellsEnabled(false);
    const auto oneCell = field->cells().getCellView(one);
    const auto otherCell = field->cells().getCellView(other);
    if (!oneCell || !otherCell)
        parameters().fail("There are no stones to swap.");
    oneCell->setTouchable(true);
    otherCell->setTouchable(true);
    field->setPossibleRegion(one, other);
    addPointer<HintPointerSwipe>()->startHintAnimationCells(*oneCell, *otherCell);
    // A refused swap pops nothing: he may try again.
    field->addEventListener(CombatField::EVENT_CELLS_POPPED, {this, &TutorialHintSwapCells::finish});
}

void TutorialHintSwapCells::destroy() {
    const auto& field = combatView().fieldView();
    field->cells().setCellsEnabled(true);
    field->resetPossibleRegion();
    TutorialHint::destroy();
}

} // namespace game::combat
