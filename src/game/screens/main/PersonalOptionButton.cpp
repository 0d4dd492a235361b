#include "game/screens/main/PersonalOptionButton.h"

#include "corelib/StringUtil.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/offers/ShowPersonalOption.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using toolkit::Anchor;
using toolkit::TimeController;

namespace {

constexpr double ICON_SCALE = 1.4;
constexpr double RIBBON_WIDTH = 130, RIBBON_OVERHANG = 10;
constexpr double RIBBON_SCALE = 1.35; // Its time can be read on a phone.
constexpr double TEXT_TOP = 10;

std::string iconOf(const managers::PersonalOptionData& data) {
    const auto option = data.getPaymentOption();
    if (!option || !option->has_group_id())
        return option ? option->picture_mini() : "";
    const auto group = dic().getPaymentOptionGroup(option->group_id());
    return group ? group->icon() : "";
}

} // namespace

void PersonalOptionButton::createChildren() {
    PlainButton::createChildren();
    const auto box = add<toolkit::SimpleGroup>();
    box->add<ui::GameImage>("personal_option.bg")->center().onLayer(1);
    const auto icon = box->add<ui::RecordImage>(iconOf(_option));
    icon->setScale(ICON_SCALE);
    icon->center().onLayer(2);
    if (_option.countdown())
        addTimer(*box);
}

void PersonalOptionButton::addTimer(toolkit::Group& box) {
    const auto ribbon = box.add<toolkit::SimpleGroup>();
    ribbon->setScale(RIBBON_SCALE);
    ribbon->place(Anchor::BOTTOM, {.bottom = -RIBBON_OVERHANG});
    const auto tape = ribbon->add<toolkit::HScale3Bar>(ui::textureOf("hint_ribbon.center_tape"), -1, 1);
    tape->setWidth(RIBBON_WIDTH);
    tape->onLayer(3);
    _timerText = ribbon->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_18_WHITE_LEFT);
    _timerText->place(Anchor::TOP, {.top = TEXT_TOP}).onLayer(4);
    TimeController::addSecondsHandler({this, &PersonalOptionButton::updateTimer});
    updateTimer();
}

void PersonalOptionButton::updateTimer() {
    _timerText->setText(corelib::StringUtil::secondsToTimeString(_option.countdown()->countdown()));
}

void PersonalOptionButton::handleTriggered() {
    PlainButton::handleTriggered();
    ui::showPersonalOption(_option);
}

} // namespace game::screens
