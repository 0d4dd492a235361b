#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

struct CombatMessageData;

/// The layer of texts that float up and are gone: one at each point at a time, the others wait.
class ScriptTextContainer : public toolkit::SmartDisplayObjectContainer {
public:
    void add(const std::shared_ptr<const CombatMessageData>& message);

    using SmartDisplayObjectContainer::add;

protected:
    ScriptTextContainer() = default;
};

} // namespace game::combat
