#pragma once

#include "game/combat/field/CellCanActionIndicator.h"
#include "toolkit/component/SmartImage.h"

namespace game::combat {

/// What a cell of one kind looks like: its stone, and a glow below it while it is marked.
class CellSkin : public toolkit::SmartDisplayObjectContainer {
public:
    int cellId() const { return _cellId; }
    void setCanAction(bool canAction);

    /// Gives way to another one: fades, and is gone.
    void fadeAway();

protected:
    explicit CellSkin(int cellId) : _cellId(cellId) {}
    void createChildren() override;

private:
    int _cellId;
    std::shared_ptr<toolkit::SmartImage> _stone;
    std::shared_ptr<CellCanActionIndicator> _indicator; ///< Made for the first mark.
};

} // namespace game::combat
