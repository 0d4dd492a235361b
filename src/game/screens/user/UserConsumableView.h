#pragma once

#include "game/ui/buttons/PlainButton.h"
#include "game/ui/rewards/ItemSlot.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

/// A potion and what it does. Those on the belt lie darker in the list.
class UserConsumableView : public ui::PlainButton {
public:
    std::shared_ptr<data::ItemData> itemData() const { return _slot->itemData(); }
    void setItemData(const std::shared_ptr<data::ItemData>& itemData);
    int slotId() const { return _slotId; }
    void setSlotId(int slotId);

protected:
    UserConsumableView() = default;
    void createChildren() override;

private:
    int _slotId = 0;
    std::shared_ptr<toolkit::ScaleImage> _background;
    std::shared_ptr<ui::ItemSlot> _slot;
    std::shared_ptr<ui::GameTextField> _description;
};

} // namespace game::screens
