#include "game/ui/cards/SpellCard.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/SpellsManager.h"
#include "proto/Amounts.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/duel.pb.h"

#include <algorithm>

namespace game::ui {

using toolkit::Anchor;

namespace {

using Level = proto::main::dictionaryData::spell_Level;

int castPriceOf(const Level& level) {
    for (const auto& price : level.use_price_user_skills())
        if (price.price() > 0)
            return price.price();
    return 0;
}

} // namespace

void SpellCard::createChildren() {
    Card::createChildren();
    _castPrice = add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _castPrice->place(Anchor::LEFT, {.left = 106, .top = 247}).onLayer(2);
    _cooldown = add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _cooldown->place(Anchor::LEFT, {.left = 216, .top = 247}).onLayer(2);
}

void SpellCard::setSpell(SpellPtr spell, int levelOfCard) {
    _spell = std::move(spell);
    showFace(_spell ? _spell->big_icon() : "");
    if (!_spell)
        return;
    if (const auto type = dic().getSpellType(int(_spell->type_id())); type && !type->icon().empty())
        showType(type->icon());

    const int level =
        std::max({managers::SpellsManager::getInstance().getSpellLevel(_spell->spell_id()), levelOfCard, 1});
    const auto record = dic().getSpellLevel(_spell->spell_id(), level);
    _castPrice->setText(std::to_string(record ? castPriceOf(*record) : 0));
    _cooldown->setText(std::to_string(record ? proto::Amounts::at(record->spell_skills(), 1) : 0));
}

} // namespace game::ui
