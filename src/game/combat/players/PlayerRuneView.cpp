#include "game/combat/players/PlayerRuneView.h"

#include "game/combat/players/CombatRuneTooltip.h"
#include "game/data/ItemData.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/common.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"

namespace game::combat {

namespace {

constexpr double SIZE = 38;
constexpr int ICON_LAYER = 3;

} // namespace

void PlayerRuneView::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
}

void PlayerRuneView::createChildren() {
    SimpleGroup::createChildren();
    if (const auto& artikul = _item->artikulDic()) {
        const auto icon = add<toolkit::SmartImage>(
            ui::textureOfLink(artikul->rune_combat_icon().empty() ? artikul->picture() : artikul->rune_combat_icon()));
        icon->setSize(SIZE, SIZE);
        icon->center().onLayer(ICON_LAYER);
    }
    for (const int spellId : _item->artifactInfo()->spells())
        if (const auto spell = dic().getSpell(spellId))
            _possibleLongEffects.insert(spell->mod_effects().begin(), spell->mod_effects().end());
    setTooltip<CombatRuneTooltip>(_item);
}

} // namespace game::combat
