#pragma once

#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

namespace game::ui {

/// Tiles side by side that the player drags along. Few of them stand in the middle.
class TilesStrip : public toolkit::HorizontalScrollableGroup {
public:
    /// One tile for each record, in their order. Those that are there already show others.
    template <class Tile, class Record, class Records>
    void show(const Records& records, void (Tile::*setRecord)(const Record&)) {
        _row->addOrRemoveItems([] { return platform::create<Tile>(); }, int(records.size()));
        int place = 0;
        for (const Record& record : records)
            (static_cast<Tile&>(*_row->childAt(place++)).*setRecord)(record);
    }
    const std::shared_ptr<toolkit::HorizontalGroup>& row() const { return _row; }

protected:
    /// The room before the first and after the last one.
    explicit TilesStrip(double leftMargin = 40, double rightMargin = 40)
        : _leftMargin(leftMargin), _rightMargin(rightMargin) {}
    void createChildren() override;

private:
    double _leftMargin;
    double _rightMargin;
    std::shared_ptr<toolkit::HorizontalGroup> _row;
};

} // namespace game::ui
