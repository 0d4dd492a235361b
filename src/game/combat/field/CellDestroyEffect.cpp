#include "game/combat/field/CellDestroyEffect.h"

#include "display/Image.h"
#include "display/Tween.h"
#include "game/combat/field/CellView.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using display::FrameClock;

void CellDestroyEffect::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    setOriginalSize(CellView::SIZE, CellView::SIZE);
    setTouchable(false);

    const auto system = dic().getProjectileSystem("cell_" + std::to_string(_cellId));
    if (system && !system->emitter_animation().empty())
        animation::AnimationManager::getInstance().getAnimation(
            system->emitter_animation(), {this, &CellDestroyEffect::applyAnimation});
    else
        showPlainSquare();
}

display::Point CellDestroyEffect::emittingGlobalPosition() const {
    return localToGlobal({CellView::HALF_SIZE, CellView::HALF_SIZE});
}

void CellDestroyEffect::applyAnimation(const animation::AnimationPtr& animation) {
    if (!animation) {
        showPlainSquare();
        return;
    }
    _animation = animation;
    const auto view = _animation->getView();
    view->setPosition(CellView::HALF_SIZE, CellView::HALF_SIZE);
    view->setScale(CellView::PICTURE_SCALE);
    addChild(view);
    _animation->start();
    _animation->playState(_animation->firstState(), {this, [this] { removeFromParent(true); }});
}

void CellDestroyEffect::showPlainSquare() {
    const auto square = add<display::Quad>(CellView::SIZE, CellView::SIZE, CellView::colorOf(_cellId));
    square->setPivotX(CellView::HALF_SIZE);
    square->setPivotY(CellView::HALF_SIZE);
    square->setPosition(CellView::HALF_SIZE, CellView::HALF_SIZE);
    FrameClock::game().tween(square, 1).scaleTo(0.1).fadeTo(0).onComplete({this, [this] { removeFromParent(true); }});
}

} // namespace game::combat
