#include "game/screens/user/AvatarStatView.h"

#include "corelib/StringUtil.h"
#include "display/FrameClock.h"
#include "display/Tween.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/tooltips/SkillTooltip.h"
#include "proto/dictionary/duel.pb.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;
using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr double SIZE = 120;
constexpr double ICON_SIZE = 66;
constexpr double NUMBER_HEIGHT = 26;
constexpr int FIRST_SHORT_VALUE = 100'000;
constexpr double LEAP = 1.6;
constexpr double LEAP_SECONDS = 0.5;

} // namespace

void AvatarStatView::createChildren() {
    SimpleGroup::createChildren();
    add<ui::GameImage>("stat.bg")->center();
    const auto skill = dic().getUserSkill(_skillId);
    if (skill) {
        add<ui::RecordImage>(skill->big_icon(), ICON_SIZE)->place(Anchor::TOP, {.top = 10});
        setTooltip<ui::SkillTooltip>(ui::SkillTooltipData{skill, _skillId});
    }
    _number = add<toolkit::SimpleGroup>();
    _number->setSize(0, 0);
    _number->place(Anchor::BOTTOM, {.bottom = NUMBER_HEIGHT});
    _valueText = _number->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    _valueText->center();

    _delta = add<toolkit::SimpleGroup>();
    _delta->place(Anchor::RIGHT, {.right = -62});
    _delta->add<ui::GameImage>("upgrade_spell.stat_bg")->center();
    _deltaText = _delta->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE);
    _deltaText->center();
    _delta->setVisible(false);
}

void AvatarStatView::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
}

void AvatarStatView::setValue(int value) {
    const bool hasChanged = _value && *_value != value;
    _value = value;
    _valueText->setText(
        value < FIRST_SHORT_VALUE ? std::to_string(value) : corelib::StringUtil::getShortNumberString(value));
    if (!hasChanged || !stage())
        return;
    auto& clock = FrameClock::game();
    clock.removeTweens(_number.get());
    _number->setScale(LEAP);
    clock.tween(_number, LEAP_SECONDS, TransitionFunctions::easeOut).scaleTo(1);
}

void AvatarStatView::setDelta(int delta) {
    _delta->setVisible(delta != 0);
    _deltaText->setText((delta > 0 ? "+" : "") + std::to_string(delta));
}

} // namespace game::screens
