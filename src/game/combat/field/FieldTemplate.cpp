#include "game/combat/field/FieldTemplate.h"

namespace game::combat {

void FieldTemplate::initInstance() {
    _bg = platform::create<toolkit::SmartDisplayObjectContainer>();
    _border = platform::create<toolkit::SmartDisplayObjectContainer>();
}

} // namespace game::combat
