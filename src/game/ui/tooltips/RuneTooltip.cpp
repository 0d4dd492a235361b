/*
 * Builds its view in setData() and not in createChildren(), since the parts depend on the rune:
 * picture, name, growth bar, skills and spells go into one centred column in that order. Without a
 * dictionary record for the item nothing is added. The helpers append to the column they are given
 * and take their icons from the dictionary. Nothing is cleared first, so a second call would add a
 * second column.
 */
#include "game/ui/tooltips/RuneTooltip.h"

#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/progress/GreenProgressBarWithText.h"
#include "proto/Amounts.h"
#include "proto/combat.pb.h"
#include "proto/common.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

using data::ItemData;
using toolkit::HorizontalAlign;
using toolkit::HorizontalGroup;
using toolkit::VerticalAlign;
using toolkit::VerticalGroup;
using UserSkills = proto::combat::UserSkills;

namespace {

constexpr double GAP = 10;
constexpr double NAME_WIDTH = 650;
constexpr double SKILLS_GAP = 40;
constexpr double SKILL_ICON_SIZE = 64;
constexpr double SPELLS_GAP = 20;
constexpr double SPELL_ICON_SIZE = 110;
// The skills to show, in the order of the row.
constexpr int SKILLS_TO_DISPLAY[] = {
    UserSkills::US_WILL, UserSkills::US_ATTACK, UserSkills::US_MAX_HEALTH, UserSkills::US_HEALING};

void addSeparator(VerticalGroup& column) {
    column.add<toolkit::HScale3Bar>(textureOf("daily_quests.separator"), -1, 1)->fillWidth();
}

// Each skill in the list gets its number even if the dictionary doesn't know the skill; only the
// icon is left out then.
void addSkills(VerticalGroup& column, const ItemData& rune) {
    const auto row = column.add<HorizontalGroup>(SKILLS_GAP);
    for (const int skillId : SKILLS_TO_DISPLAY) {
        const auto view = row->add<HorizontalGroup>(GAP, VerticalAlign::CENTER);
        if (const auto skill = dic().getUserSkill(skillId))
            view->add<RecordImage>(skill->big_icon(), SKILL_ICON_SIZE);
        view->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT)
            ->setText(std::to_string(proto::Amounts::at(rune.artifactInfo()->user_absolute_modifiers(), skillId)));
    }
}

// Spells that the dictionary doesn't know are skipped, so the row may hold fewer icons than the
// rune has spells.
void addSpells(VerticalGroup& column, const ItemData& rune) {
    const auto row = column.add<HorizontalGroup>(SPELLS_GAP, VerticalAlign::CENTER);
    for (const int spellId : rune.artifactInfo()->spells())
        if (const auto spell = dic().getSpell(spellId))
            row->add<RecordImage>(spell->small_icon(), SPELL_ICON_SIZE);
}

} // namespace

void RuneTooltip::setData(const std::any& data) {
    const auto* given = std::any_cast<std::shared_ptr<ItemData>>(&data);
    if (!given || !(*given)->artikulDic())
        return;
    const ItemData& rune = **given;
    const auto column = content()->add<VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->add<RecordImage>(rune.artikulDic()->picture());
    const auto name = column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER);
    name->setWidth(NAME_WIDTH);
    name->setText(rune.artikulDic()->title());
    // A rune at level 3 of 10 gets a bar with these two numbers; a total of 0 means there is
    // nothing to grow, and the bar is left out.
    if (const int levels = data::ItemsUtils::getTotalRuneLevels(rune); levels > 0)
        column->add<GreenProgressBarWithText>()->showValue(rune.level(), levels);

    addSeparator(*column);
    addSkills(*column, rune);
    // The second separator belongs to the spells: a rune without them ends with its skills.
    if (rune.artifactInfo()->spells_size() > 0) {
        addSeparator(*column);
        addSpells(*column, rune);
    }
}

} // namespace game::ui
