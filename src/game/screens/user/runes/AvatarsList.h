#pragma once

#include "game/screens/user/runes/AvatarRow.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

#include <vector>

namespace game::screens {

/// All avatars with what they wear, one below the other. One thing is selected: its slot is marked, and the avatar that
/// has it shines. Several may have what nobody wears: then the one that shone last, or else the first.
class AvatarsList : public toolkit::SimpleGroup {
public:
    /// 0, or what no avatar has: nothing is marked.
    void setSelectedThingId(int thingId);
    int selectedCultId() const { return _selectedCultId; }
    /// 0 for none.
    void setSelectedCultId(int cultId);
    void scrollToCult(int cultId);
    int firstCultId() const { return _rows.empty() ? 0 : _rows.front()->cultId(); }

protected:
    explicit AvatarsList(double width) : _listWidth(width) {}
    void createChildren() override;
    void initInstance() override;
    /// Null for an avatar that can't wear such things.
    virtual std::shared_ptr<AvatarRow> createRow(int cultId) const = 0;

    void updateRows();
    const std::vector<std::shared_ptr<AvatarRow>>& rows() const { return _rows; }
    std::shared_ptr<toolkit::VerticalGroup> column; ///< A title goes above the rows.

private:
    std::shared_ptr<AvatarRow> findRow(int thingId) const;

    double _listWidth;
    std::shared_ptr<toolkit::VerticalScrollableGroup> _window;
    std::vector<std::shared_ptr<AvatarRow>> _rows;
    int _selectedThingId = 0;
    int _selectedCultId = 0;
    int _lastCultId = 0; ///< Still meant while the thing is on its way between two places.
    std::shared_ptr<WornSlot> _selectedSlot;
};

} // namespace game::screens
