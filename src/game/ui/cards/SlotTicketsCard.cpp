#include "game/ui/cards/SlotTicketsCard.h"

#include "corelib/StringUtil.h"
#include "game/dictionary/DictionariesManager.h"

namespace game::ui {

void SlotTicketsCard::createChildren() {
    Card::createChildren();
    showFace(dic().getArt("slots_card.front_side"));
    if (_amount > 1)
        showAmount(corelib::StringUtil::getShortNumberString(_amount));
}

} // namespace game::ui
