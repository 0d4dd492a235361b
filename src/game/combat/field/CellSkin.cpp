#include "game/combat/field/CellSkin.h"

#include "display/Tween.h"
#include "game/combat/CombatResources.h"
#include "game/combat/field/CellView.h"

namespace game::combat {

using display::FrameClock;

void CellSkin::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    setOriginalSize(CellView::SIZE, CellView::SIZE);
    setPivotX(CellView::HALF_SIZE);
    setPivotY(CellView::HALF_SIZE);

    _stone = add<toolkit::SmartImage>(CombatResources::getInstance().getCellTexture(_cellId));
    _stone->setSize(CellView::SIZE, CellView::SIZE);
}

void CellSkin::setCanAction(bool canAction) {
    if (!canAction) {
        if (_indicator)
            _indicator->stop();
        return;
    }
    if (!_indicator)
        _indicator = platform::create<CellCanActionIndicator>(_cellId);
    addChildAt(_indicator, 0);
    _indicator->start();
}

void CellSkin::fadeAway() {
    if (_indicator)
        _indicator->dispose();
    FrameClock::game()
        .tween(this, CellView::REDRAW_SECONDS)
        .delay(CellView::REDRAW_SECONDS)
        .fadeTo(0)
        .onComplete({this, [this] { removeFromParent(true); }});
}

} // namespace game::combat
