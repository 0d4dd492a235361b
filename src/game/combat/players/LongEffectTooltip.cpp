#include "game/combat/players/LongEffectTooltip.h"

#include "corelib/StringUtil.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/ui/GameImage.h"
#include "game/ui/tooltips/TooltipTitle.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/duel.pb.h"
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

void addDuration(toolkit::VerticalGroup& column, int turnsLeft) {
    column.add<toolkit::HScale3Bar>(ui::textureOf("daily_quests.separator"))->fillWidth();
    const auto row = column.add<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
    if (const auto skill = dic().getEffectSkill(proto::combat::EffectSkills::ES_DURATION)) {
        row->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)->setText(skill->title());
        if (!skill->big_icon().empty())
            row->add<toolkit::SmartImage>(ui::textureOfLink(skill->big_icon()));
    }
    row->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)
        ->setText(
            std::to_string(turnsLeft) + " " + corelib::StringUtil::declension(turnsLeft, getText("declensions.turns")));
}

} // namespace

void LongEffectTooltip::setData(const std::any& data) {
    const auto* about = std::any_cast<LongEffectTooltipData>(&data);
    const auto effect = about ? dic().getModifyingEffect(about->effectId) : nullptr;
    if (!effect)
        return;
    const auto column = content()->add<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->add<ui::TooltipTitle>()->setText(effect->title());
    const auto description = column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    description->setWidth(WIDTH);
    description->setText(effect->description());
    if (!about->isRune)
        addDuration(*column, about->turnsLeft);
}

} // namespace game::combat
