/*
 * Fills the inherited header from a spell's record, then adds a separator and a line with the
 * price and the cooldown. setData() only unpacks its argument; the work is in showSpell(), which
 * derived tooltips can call with a level of their own. Each missing record ends the work where it
 * stands, so a spell without a record for its level still shows its header and separator.
 */
#include "game/ui/tooltips/SpellTooltip.h"

#include "corelib/StringUtil.h"
#include "game/data/SkillsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "proto/Amounts.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/main.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::ui {

using corelib::StringUtil;
using toolkit::Anchor;
using toolkit::HorizontalGroup;
using toolkit::VerticalAlign;
using SpellSkills = proto::combat::SpellSkills;

namespace {

constexpr double GAP = 10;
constexpr double ICON_SIZE = 40;

// Made without a parent, so that showSpell() can choose its place before adding it. Each stat of
// the price adds an icon and then its amount.
std::shared_ptr<HorizontalGroup> createPrice(const data::Stats& price) {
    const auto line = platform::create<HorizontalGroup>(GAP, VerticalAlign::CENTER);
    line->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "tooltip.spell.price");
    for (const auto& stat : price) {
        line->add<RecordImage>(stat.iconKey(), ICON_SIZE);
        line->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)->setText(std::to_string(stat.value));
    }
    return line;
}

// The title and icon depend on the dictionary knowing the cooldown skill; the number of turns is
// shown either way.
std::shared_ptr<HorizontalGroup> createCooldown(int turns) {
    const auto line = platform::create<HorizontalGroup>(GAP, VerticalAlign::CENTER);
    if (const auto skill = dic().getSpellSkill(SpellSkills::SS_COOLDOWN)) {
        line->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)->setText(skill->title());
        line->add<RecordImage>(skill->big_icon(), ICON_SIZE);
    }
    line->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)
        ->setText(std::to_string(turns) + " " + StringUtil::declension(turns, getText("declensions.turns")));
    return line;
}

} // namespace

void SpellTooltip::setData(const std::any& data) {
    if (const auto* about = std::any_cast<SpellTooltipData>(&data))
        showSpell(about->spellId, about->level, true);
}

void SpellTooltip::showSpell(int spellId, int level, bool isForCombat) {
    const auto spell = dic().getSpell(spellId);
    if (!spell)
        return;
    showThing(spell->small_icon(), spell->title(), spell->description());
    addSeparator();
    // As wide as the column, so that the two lines can stand at its opposite edges.
    const auto info = column()->add<toolkit::SimpleGroup>();
    info->fillWidth();
    // In combat one fixed line replaces price and cooldown for a rune's spell; elsewhere such a
    // spell goes on like the others.
    if (isForCombat && spell->type_id() == proto::main::SpellType::ST_RUNE) {
        info->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "combat.spell.rune_active")->center();
        return;
    }
    const auto levelDic = dic().getSpellLevel(spellId, level);
    if (!levelDic)
        return;
    const auto price = data::SkillsUtils::getPriceForSpellLevel(*levelDic);
    const int turns = proto::Amounts::at(levelDic->spell_skills(), SpellSkills::SS_COOLDOWN);
    // With a price and 3 turns, the price stands left and the cooldown right. With a price and 0
    // turns, the price is alone and centred; with neither, the group stays empty.
    const bool areBoth = !price.empty() && turns > 0;
    if (!price.empty()) {
        const auto line = createPrice(price);
        line->place(areBoth ? Anchor::LEFT : Anchor::CENTER);
        info->addChild(line);
    }
    if (turns > 0) {
        const auto line = createCooldown(turns);
        line->place(areBoth ? Anchor::RIGHT : Anchor::CENTER);
        info->addChild(line);
    }
}

} // namespace game::ui
