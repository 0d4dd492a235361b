#include "game/combat/tutorial/TutorialObjectSwapper.h"

namespace game::combat {

using toolkit::IDisplayObject;
using toolkit::SmartDisplayObjectContainer;

void TutorialObjectSwapper::bringObjectToFront(const std::shared_ptr<display::DisplayObject>& object) {
    auto* parent = object->parent();
    if (!parent)
        return;
    const auto placeholder = platform::create<SmartDisplayObjectContainer>();
    placeholder->setSize(object->width(), object->height());
    if (const auto* view = IDisplayObject::of(object.get())) {
        placeholder->margin() = view->margin();
        placeholder->setHorizontalGravity(view->horizontalGravity());
        placeholder->setVerticalGravity(view->verticalGravity());
    }
    const auto shown = object->matrixTo(this);
    _lifted.push_back({object, placeholder, object->matrix()});
    parent->addChildAt(placeholder, parent->childIndex(*object));
    addChild(object);
    object->setMatrix(shown);
}

void TutorialObjectSwapper::returnObjectsBack() {
    for (const auto& [object, placeholder, place] : std::exchange(_lifted, {})) {
        auto* parent = placeholder->parent();
        if (!parent || placeholder->isDisposed() || object->isDisposed())
            continue;
        object->setMatrix(place);
        parent->addChildAt(object, parent->childIndex(*placeholder));
        placeholder->removeFromParent(true);
    }
}

} // namespace game::combat
