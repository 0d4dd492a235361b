#include "game/combat/field/FieldTemplatesManager.h"

#include "display/Display.h"
#include "game/combat/model/SpellModel.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <cmath>

namespace game::combat {

using display::Point;
using display::TouchEvent;
using display::TouchPhase;

void FieldTemplatesManager::destroy() {
    hideTemplate();
    for (const auto& [key, shape] : _templates)
        shape->dispose();
    _templates.clear();
    _field = nullptr;
    EventDispatcher::destroy();
}

void FieldTemplatesManager::showTemplate(const FieldTemplateData& data) {
    const auto aimed = _isDown ? _template : nullptr;
    hideTemplate();
    if (isDisposed() || !_field->stage())
        return;
    auto& shape = _templates[data.key()];
    if (!shape)
        shape = platform::create<FieldTemplate>(data);
    _template = shape;
    _isDown = shape == aimed; // The field has changed below it: a finger that is aiming goes on.
    constexpr double LINE = TemplateBorder::LINE_THICKNESS, SIDE = FieldModel::NUM_LINES * CellView::SIZE + 2 * LINE;
    _borderLayer = platform::create<display::Sprite>();
    _borderLayer->setClip(_field->matrixTo(_field->parent()).bounds({-LINE, -LINE, SIDE, SIDE}));
    _borderLayer->setTouchable(false);
    _borderLayer->addChild(_template->border());
    _field->parent()->addChild(_borderLayer);
    _field->cellsAppearContainer()->addChild(_template->bg());
    _field->setAiming(true);

    _stage = std::static_pointer_cast<display::DisplayObject>(_field->stage()->shared_from_this());
    _stage->addEventListener(TouchEvent::TOUCH, {this, &FieldTemplatesManager::handleTouch});
    _aimedAt.reset();
    moveTo(display::Display::current()->touches().lastPosition());
}

void FieldTemplatesManager::hideTemplate() {
    const auto shape = std::exchange(_template, nullptr);
    if (!shape)
        return;
    _stage->removeEventListener(TouchEvent::TOUCH, {this, &FieldTemplatesManager::handleTouch});
    _stage = nullptr;
    shape->border()->removeFromParent();
    std::exchange(_borderLayer, nullptr)->removeFromParent(true);
    shape->bg()->removeFromParent();
    _field->cells().clearExcitation();
    _field->setAiming(false);
    _hasCell = _isDown = false;
}

void FieldTemplatesManager::handleTouch(TouchEvent& event) {
    const auto& touch = event.touch();
    // It is meant for the window, which may lie over the field. The next finger aims anew.
    if (touch.phase == TouchPhase::INTERRUPTED || toolkit::PopupOrganizer::hasWindows()) {
        _isDown = _hasCell = false;
        _aimedAt.reset();
        return;
    }
    moveTo(touch.position);
    if (touch.phase == TouchPhase::BEGAN)
        _isDown = !touch.isCancelled; // The second tap of two that close a window, say, does not mean the field.
    else if (touch.phase == TouchPhase::ENDED && std::exchange(_isDown, false))
        _hasCell ? point() : cancel();
}

void FieldTemplatesManager::moveTo(Point globalPoint) {
    const Point touched = _field->globalToLocal(globalPoint);
    const auto column = int(std::floor(touched.x / CellView::SIZE));
    const auto row = int(std::floor(touched.y / CellView::SIZE));
    const Position aimedAt{column, FieldModel::NUM_LINES - 1 - row};
    if (_aimedAt == aimedAt)
        return;
    _aimedAt = aimedAt;
    const Point corner{double(column * CellView::SIZE), double(row * CellView::SIZE)};
    _template->bg()->setPosition(corner.x, corner.y);
    const Point above = _field->matrixTo(_field->parent()).apply(corner);
    _template->border()->setPosition(above.x, above.y);
    // It may be pushed out of the field as far as it reaches back, but begins there: a large one would reach into it
    // from the very spell that the finger has just touched.
    _field->cells().clearExcitation();
    _hasCell =
        (_hasCell || FieldModel::contains(aimedAt)) && _field->cells().exciteTemplate(aimedAt, _template->points());
    _template->bg()->setVisible(_hasCell);
    _template->border()->setVisible(_hasCell);
}

void FieldTemplatesManager::point() {
    if (_tutorialPosition && _tutorialPosition != _aimedAt)
        return;
    const Position aimedAt = *_aimedAt;
    dispatchEventWith(TEMPLATE_POINTED_EVENT, false, aimedAt);
    hideTemplate();
}

void FieldTemplatesManager::cancel() {
    if (_tutorialPosition)
        return;
    dispatchEventWith(TEMPLATE_CANCELED_EVENT);
    hideTemplate();
}

} // namespace game::combat
