#include "game/combat/field/CellView.h"

#include "display/Tween.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"

#include <algorithm>
#include <cmath>

namespace game::combat {

using display::FrameClock;
using display::TransitionFunctions;

namespace {

constexpr double GROWTH_WHEN_SWAP = 0.25;

} // namespace

uint32_t CellView::colorOf(int cellId) {
    const auto cell = dic().getCell(cellId);
    return cell ? uint32_t(std::strtoul(cell->color().c_str(), nullptr, 0)) : 0;
}

void CellView::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    setOriginalSize(SIZE, SIZE);
    addSkin(0);
}

void CellView::addSkin(int index) {
    _skin = platform::create<CellSkin>(_cellId);
    _skin->setPosition(HALF_SIZE, HALF_SIZE);
    addChildAt(_skin, index);
}

void CellView::goHome() {
    FrameClock::game().removeTweens(this);
    const auto place = home();
    setPosition(place.x, place.y);
    setSwapProgress(0);
}

double CellView::distanceFromHome() const {
    const auto place = home();
    return std::max(std::abs(x() - place.x), std::abs(y() - place.y)) / SIZE;
}

void CellView::setSelected(bool isSelected) {
    if (isSelected)
        setOnTopWhenSwap(true);
    else
        setCanAction(false);
    setSwapProgress(0);
}

void CellView::setCanAction(bool canAction) {
    if (isDisposed() || std::exchange(_canAction, canAction) == canAction)
        return;
    _skin->setCanAction(canAction);
}

void CellView::setSwapProgress(double progress) {
    _swapProgress = progress;
    const double growth = GROWTH_WHEN_SWAP * TransitionFunctions::sin(2 * progress);
    _skin->setScale(_isOnTopWhenSwap ? 1 + growth : 1 - growth);
}

void CellView::redrawTo(int cellId) {
    setSelected(false);
    _cellId = cellId;
    const auto old = _skin;
    old->fadeAway();
    const auto showNew = [this, old, cellId] {
        if (_skin != old || _cellId != cellId)
            return; // It has become yet another one.
        addSkin(0);
        _skin->setAlpha(0);
        FrameClock::game().tween(_skin, REDRAW_SECONDS).fadeTo(1);
    };
    FrameClock::game().delayCall({this, showNew}, REDRAW_SECONDS);
}

void CellView::becomeAtOnce(int cellId) {
    setSelected(false);
    _cellId = cellId;
    removeAllChildren(true);
    addSkin(0);
}

std::string CellView::toString() const {
    return "Stone [cellId" + std::to_string(_cellId) + " posX:" + std::to_string(_position.x) +
           " posY:" + std::to_string(_position.y) + "]";
}

display::DisplayObject* CellView::hitTest(display::Point local, bool isForTouch) {
    if (isForTouch && !(visible() && touchable()))
        return nullptr;
    return containsPoint(local) ? this : nullptr;
}

} // namespace game::combat
