#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

namespace game::ui {

/// Tiles side by side that the player drags along. Few of them stand in the middle.
class TilesStrip : public toolkit::HorizontalScrollableGroup {
public:
    template <class Tile, class Record, class Records>
    void show(const Records& records, void (Tile::*setRecord)(const Record&)) {
        _row->showRecords<Tile>(records, setRecord);
        if (_emptyText)
            _emptyText->setVisible(records.empty());
    }
    /// What is read where there are no tiles. Nothing when the dictionary has no such text.
    void addEmptyText(const std::string& textKey);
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
    std::shared_ptr<GameTextField> _emptyText;
};

} // namespace game::ui
