#pragma once

#include "game/screens/user/runes/WornSlot.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// One avatar in a list, and the places of what it can wear.
class AvatarRow : public toolkit::SimpleGroup {
public:
    int cultId() const { return _cultId; }
    virtual void setSelected(bool isSelected);
    /// Null when it is not here.
    std::shared_ptr<WornSlot> findSlot(int thingId) const;
    /// Reads anew what lies in them.
    virtual void updateSlots() = 0;

protected:
    explicit AvatarRow(int cultId) : _cultId(cultId) {}
    void createChildren() override;
    void initInstance() override;
    virtual void handleSlotTriggered(WornSlot& slot) = 0;

    template <class Slot>
    Slot& slotAt(int index) const {
        return dynamic_cast<Slot&>(*slots->childAt(index));
    }

    std::shared_ptr<toolkit::HorizontalGroup> slots; ///< The row puts it where it belongs.

private:
    void updateTouchable();

    int _cultId;
    std::shared_ptr<toolkit::ScaleImage> _bg;
};

/// The avatar's name above five places; more things than that are not shown.
class AvatarWithFiveSlots : public AvatarRow {
protected:
    static constexpr int SLOTS_TO_SHOW = 5;

    using AvatarRow::AvatarRow;
    void createChildren() override;
    void initInstance() override;
    virtual std::shared_ptr<WornSlot> createSlot() const = 0;
};

} // namespace game::screens
