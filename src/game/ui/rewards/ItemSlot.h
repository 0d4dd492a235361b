#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/rewards/ItemView.h"

namespace game::ui {

/// A place that holds one item, or is free, or still locked. It takes the touches itself: whoever holds it decides what
/// a tap does.
class ItemSlot : public toolkit::ButtonComponent {
public:
    int slotId() const { return _slotId; }
    bool isLocked() const { return _isLocked; }
    void setLocked(bool isLocked);

    /// Null when the slot is free.
    std::shared_ptr<data::ItemData> itemData() const { return _itemView ? _itemView->data() : nullptr; }
    void setItemData(const std::shared_ptr<data::ItemData>& itemData);

protected:
    explicit ItemSlot(int slotId = 0) : _slotId(slotId) {}
    void createChildren() override;

private:
    int _slotId;
    bool _isLocked = false;
    std::shared_ptr<toolkit::SimpleGroup> _box;
    std::shared_ptr<GameImage> _stateImage;
    std::shared_ptr<ItemView> _itemView;
};

} // namespace game::ui
