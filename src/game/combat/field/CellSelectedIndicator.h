#pragma once

#include "game/ui/GameImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// Turns slowly under the cell that the player has chosen.
class CellSelectedIndicator : public toolkit::SmartDisplayObjectContainer {
public:
    void start();
    /// It leaves its cell.
    void stop();

protected:
    CellSelectedIndicator() = default;
    void createChildren() override;

private:
    std::shared_ptr<ui::GameImage> _ring;
};

} // namespace game::combat
