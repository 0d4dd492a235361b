#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// A player's shield: pieces until it is whole.
class ShieldView : public toolkit::SmartDisplayObjectContainer {
protected:
    explicit ShieldView(bool leftPlayerAlign) : _isLeft(leftPlayerAlign) {}

private:
    [[maybe_unused]] bool _isLeft;
};

} // namespace game::combat
