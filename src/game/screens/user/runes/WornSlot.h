#pragma once

#include "game/data/ItemData.h"
#include "game/ui/buttons/PlainButton.h"

namespace game::screens {

/// A place for something that an avatar can wear. It decides nothing: whoever holds it hears "triggered".
class WornSlot : public ui::PlainButton {
public:
    /// What lies here: the number of an artifact or of a look; 0 when the place is free.
    virtual int thingId() const = 0;
    virtual void setSelected(bool isSelected) = 0;

protected:
    WornSlot() = default;
};

/// The same for a rune or a pet.
class WornItemSlot : public WornSlot {
public:
    using ItemPtr = std::shared_ptr<data::ItemData>;

    const ItemPtr& itemData() const { return _itemData; }
    /// Null leaves the place free.
    void setItemData(const ItemPtr& item) {
        _itemData = item;
        update();
    }
    int thingId() const override { return _itemData ? _itemData->artifactId() : 0; }

protected:
    WornItemSlot() = default;
    virtual void update() = 0;

private:
    ItemPtr _itemData;
};

} // namespace game::screens
