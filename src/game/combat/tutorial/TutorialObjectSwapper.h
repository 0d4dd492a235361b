#pragma once

#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <vector>

namespace game::combat {

/// Lifts views above the veil of the tutorial without moving them on the screen, and puts them back.
class TutorialObjectSwapper : public toolkit::SmartDisplayObjectContainer {
public:
    void bringObjectToFront(const std::shared_ptr<display::DisplayObject>& object);
    /// Those whose place is gone meanwhile go with us.
    void returnObjectsBack();

protected:
    TutorialObjectSwapper() = default;

private:
    struct Lifted {
        std::shared_ptr<display::DisplayObject> object;
        std::shared_ptr<SmartDisplayObjectContainer> placeholder; ///< Keeps its room.
        display::Matrix place;                                    ///< Where it stood there.
    };
    std::vector<Lifted> _lifted;
};

} // namespace game::combat
