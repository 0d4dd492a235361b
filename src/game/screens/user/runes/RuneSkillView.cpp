#include "game/screens/user/runes/RuneSkillView.h"

#include "corelib/StringUtil.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/RecordImage.h"
#include "game/ui/tooltips/SkillTooltip.h"
#include "proto/Amounts.h"
#include "proto/common.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

namespace {

constexpr double SIZE = 134;
constexpr double ICON_SIZE = 92;
constexpr int FIRST_SHORT_NUMBER = 100'000;
constexpr double NOTHING_ALPHA = 0.45;

} // namespace

void RuneSkillView::createChildren() {
    SimpleGroup::createChildren();
    const auto column = add<toolkit::VerticalGroup>(0, toolkit::HorizontalAlign::CENTER);
    column->center();
    if (const auto skill = dic().getUserSkill(_skillId)) {
        column->add<ui::RecordImage>(skill->big_icon(), ICON_SIZE);
        setTooltip<ui::SkillTooltip>(ui::SkillTooltipData{skill, _skillId});
    }
    _value = column->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_36_GRADIENT);
}

void RuneSkillView::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
}

void RuneSkillView::showValueOf(const data::ItemData& rune) {
    const int value = proto::Amounts::at(rune.artifactInfo()->user_absolute_modifiers(), _skillId);
    _value->setText(
        value < FIRST_SHORT_NUMBER ? std::to_string(value) : corelib::StringUtil::getShortNumberString(value));
    setAlpha(value == 0 ? NOTHING_ALPHA : 1); // What it gives is seen first.
}

} // namespace game::screens
