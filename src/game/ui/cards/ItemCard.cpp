#include "game/ui/cards/ItemCard.h"

#include "corelib/StringUtil.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

void ItemCard::setItemData(const data::ItemData& itemData) {
    const auto& artikul = itemData.artikulDic();
    if (!artikul)
        return;
    const auto spell = dic().getSpell(artikul->spell_id());
    if (spell && !spell->big_icon().empty())
        showFace(spell->big_icon());
    else
        showPlainFace(spell                      ? spell->small_icon()
                      : artikul->has_container() ? artikul->container().picture()
                                                 : artikul->picture());
    showQuality(itemData.qualityId());

    const auto itemType = dic().getItemType(artikul->type_id());
    const auto spellType = spell ? dic().getSpellType(int(spell->type_id())) : nullptr;
    if (spellType && !spellType->icon().empty())
        showType(spellType->icon());
    else if (itemType)
        showType(itemType->icon());
}

void ItemCard::setAmount(int amount) {
    showAmount(amount > 1 ? corelib::StringUtil::getShortNumberString(amount) : "");
}

} // namespace game::ui
