#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// The layer of emotions: one above each player at a time, the others wait.
class EmotionsContainer : public toolkit::SmartDisplayObjectContainer {
public:
    void add(bool isLeftPlayer, int emotionId);

    using SmartDisplayObjectContainer::add;

protected:
    EmotionsContainer() = default;
};

} // namespace game::combat
