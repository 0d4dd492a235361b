#include "game/ui/rewards/ItemView.h"

#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/GameImage.h"
#include "game/ui/cards/CardInfoWindow.h"
#include "game/ui/tooltips/ConsumableTooltip.h"
#include "game/ui/tooltips/ItemTooltip.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

namespace {

void openInfo(const std::shared_ptr<data::ItemData>& item) {
    if (item->artikulDic() && item->artikulDic()->has_container())
        navigation::ScreenManager::getInstance().openScreenByName(
            ScreenNames::CHEST_INFO, std::make_shared<navigation::ChestInfoScreenParams>(item));
    else
        createItemInfoWindow(item)->open();
}

} // namespace

ItemView::ItemView(std::shared_ptr<data::ItemData> data)
    : CommonItemView(data->artikulDic() ? textureOfLink(data->artikulDic()->picture()) : nullptr,
          data->isStackable() ? data->currentDurab() : 0, [data] { openInfo(data); }),
      _data(std::move(data)) {}

void ItemView::createChildren() {
    CommonItemView::createChildren();
    if (_data->artikulDic() && _data->artikulDic()->has_spell_id())
        setTooltip<ConsumableTooltip>(_data);
    else
        setTooltip<ItemTooltip>(_data);
}

} // namespace game::ui
