/*
 * Shows the spell of an item at level 1, by the rules outside combat; an item without a dictionary
 * record shows none.
 */
#include "game/ui/tooltips/ConsumableTooltip.h"

#include "game/data/ItemData.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

void ConsumableTooltip::setData(const std::any& data) {
    const auto* item = std::any_cast<std::shared_ptr<data::ItemData>>(&data);
    if (item && (*item)->artikulDic())
        showSpell((*item)->artikulDic()->spell_id(), 1, false);
}

} // namespace game::ui
