#include "game/ui/rewards/RewardSlot.h"

#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"

namespace game::ui {

void RewardSlot::createChildren() {
    SimpleGroup::createChildren();
    const auto frame = add<GameImage>("item.slot_bg");
    frame->setSize(SIZE, SIZE);
    frame->center().onLayer(1);
    _itemContainer = add<toolkit::SimpleGroup>();
    _itemContainer->center().onLayer(2);
    setItemView(std::exchange(_initialView, nullptr));
}

void RewardSlot::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
}

void RewardSlot::setItemView(const ViewPtr& view) {
    if (view && view->parent() == _itemContainer.get())
        return;
    _itemContainer->removeAllChildren(true);
    if (view)
        _itemContainer->addChild(view);
}

} // namespace game::ui
