#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

struct CombatMessageData;

/// The layer of speech bubbles: one at each point at a time, the others wait.
class SpeechBubbleContainer : public toolkit::SmartDisplayObjectContainer {
public:
    void add(const std::shared_ptr<const CombatMessageData>& message);

    using SmartDisplayObjectContainer::add;

protected:
    SpeechBubbleContainer() = default;
};

} // namespace game::combat
