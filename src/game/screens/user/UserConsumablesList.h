#pragma once

#include "game/screens/user/UserConsumableClick.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// All potions that the player has, in the bag and on the belt. It tells of taps with a `UserConsumableClick`, and
/// shows what it is told to.
class UserConsumablesList : public toolkit::SimpleGroup {
public:
    /// As the items manager knows them.
    void updateItems();
    /// The row that shows this very item belongs to another place from now on.
    void setItemSlot(const std::shared_ptr<data::ItemData>& itemData, int slotId);

protected:
    UserConsumablesList() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void handleTriggered(platform::Event& event);

    std::shared_ptr<toolkit::VerticalGroup> _filled;
    std::shared_ptr<toolkit::VerticalGroup> _rows;
    std::shared_ptr<ui::GameTextField> _emptyText;
};

} // namespace game::screens
