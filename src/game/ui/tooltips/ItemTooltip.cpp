/*
 * Fills the picture, name and description from the item's dictionary record; data of another type
 * or an item without a record changes nothing.
 */
#include "game/ui/tooltips/ItemTooltip.h"

#include "game/data/ItemData.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

void ItemTooltip::setData(const std::any& data) {
    const auto* item = std::any_cast<std::shared_ptr<data::ItemData>>(&data);
    if (!item || !(*item)->artikulDic())
        return;
    const auto& artikul = *(*item)->artikulDic();
    showThing(artikul.picture(), artikul.title(), artikul.description());
}

} // namespace game::ui
