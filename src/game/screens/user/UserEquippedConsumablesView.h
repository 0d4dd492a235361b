#pragma once

#include "game/screens/user/UserConsumableClick.h"
#include "game/ui/rewards/ItemSlot.h"
#include "toolkit/component/groups/HorizontalGroup.h"

#include <vector>

namespace game::screens {

/// The belt. A locked place sells the next one; taps on others are told with a `UserConsumableClick`.
class UserEquippedConsumablesView : public toolkit::HorizontalGroup {
public:
    /// As the items manager knows them.
    void updateItems();
    /// Null frees the place.
    void setItemData(const std::shared_ptr<data::ItemData>& itemData, int slotId);

protected:
    UserEquippedConsumablesView() : HorizontalGroup(20) {}
    void createChildren() override;
    void initInstance() override;

private:
    void updateLocks();
    void handleTriggered(platform::Event& event);

    std::vector<std::shared_ptr<ui::ItemSlot>> _slots;
};

} // namespace game::screens
