#include "game/combat/players/CombatRuneTooltip.h"

#include "game/data/ItemData.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/tooltips/TooltipTitle.h"
#include "proto/common.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::combat {

using toolkit::HorizontalAlign;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double GAP = 10;
constexpr double WIDTH = 600;
constexpr double ICON_BOX = 100;
constexpr double ICON_GAP = 15;
constexpr double ROW_MARGIN = 5;

void addSpell(toolkit::VerticalGroup& column, const proto::main::dictionaryData::Spell& spell) {
    const auto row = column.add<toolkit::HorizontalGroup>(ICON_GAP, VerticalAlign::CENTER);
    row->margin().setTop(ROW_MARGIN);
    const auto box = row->add<toolkit::SimpleGroup>();
    box->setSize(ICON_BOX, ICON_BOX);
    box->add<ui::RecordImage>(spell.small_icon(), ICON_BOX)->center();
    const auto description = row->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    description->setWidth(WIDTH - ICON_BOX - ICON_GAP);
    description->setText(spell.description());
}

} // namespace

void CombatRuneTooltip::setData(const std::any& data) {
    const auto* rune = std::any_cast<std::shared_ptr<data::ItemData>>(&data);
    if (!rune || !(*rune)->artikulDic())
        return;
    const auto column = content()->add<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->add<ui::TooltipTitle>()->setText((*rune)->artikulDic()->title() + " " + std::to_string((*rune)->level()));

    const auto spells = column->add<toolkit::VerticalGroup>(GAP);
    spells->setWidth(WIDTH);
    for (const int spellId : (*rune)->artifactInfo()->spells()) {
        const auto spell = dic().getSpell(spellId);
        if (!spell)
            continue;
        if (spells->childCount() > 0)
            spells->add<toolkit::HScale3Bar>(ui::textureOf("daily_quests.separator"))->fillWidth();
        addSpell(*spells, *spell);
    }
}

} // namespace game::combat
