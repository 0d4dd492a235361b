#include "game/ui/rewards/ItemRewardView.h"

#include "game/ui/tooltips/ItemTooltip.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

namespace {

constexpr double ICON_SIZE = 74;

} // namespace

void ItemRewardView::createChildren() {
    HorizontalGroup::createChildren();
    _icon = add<RecordImage>("", ICON_SIZE);
    _value = add<GameTextField>(_format);
}

void ItemRewardView::setItem(const std::shared_ptr<data::ItemData>& item) {
    const bool isSameKind = _item && _item->artikulId() == item->artikulId();
    _item = item;
    updateText();
    if (isSameKind)
        return;
    _icon->setLink(item->artikulDic() ? item->artikulDic()->picture() : "");
    setTooltip<ItemTooltip>(item);
}

void ItemRewardView::setPrefix(std::string prefix) {
    _prefix = std::move(prefix);
    updateText();
}

void ItemRewardView::updateText() {
    _value->setText(_item ? _prefix + std::to_string(_item->quantity) : "");
}

} // namespace game::ui
