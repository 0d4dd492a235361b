#include "game/ui/offers/PersonalOptionGroupBuyWindow.h"

#include "corelib/StringUtil.h"
#include "game/audio/SoundsManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/offers/PersonalOptionInGroup.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/utils/TimeController.h"

namespace game::ui {

using toolkit::Anchor;
using toolkit::HorizontalAlign;
using toolkit::TimeController;

namespace {

constexpr double SCALE = 1.4;
constexpr double GAP = 15;
constexpr double TIMER_WIDTH = 130, TIMER_HEIGHT = 47, TIMER_MARGIN = 12;

} // namespace

PersonalOptionGroupBuyWindow::PersonalOptionGroupBuyWindow(managers::PersonalOptionGroupData group)
    : _group(std::move(group)) {
    if (!_group.options().empty())
        _countdown = _group.options().front().countdown();
}

void PersonalOptionGroupBuyWindow::createChildren() {
    FramedWindow::createChildren();
    mainGroup->setScale(SCALE);
    column->setGap(GAP);
    addBanner();
    addOptions();
}

void PersonalOptionGroupBuyWindow::addBanner() {
    const auto banner = column->add<toolkit::SimpleGroup>();
    if (const auto group = dic().getPaymentOptionGroup(_group.groupId()))
        banner->add<RecordImage>(group->picture());
    if (_countdown)
        addTimer(*banner);
}

void PersonalOptionGroupBuyWindow::addTimer(toolkit::Group& banner) {
    const auto box = banner.add<toolkit::VerticalGroup>(0, HorizontalAlign::CENTER);
    box->setSize(TIMER_WIDTH, TIMER_HEIGHT);
    box->setVAlign(toolkit::VerticalAlign::CENTER);
    box->place(Anchor::TOP_RIGHT, {.right = TIMER_MARGIN, .top = TIMER_MARGIN});
    box->add<GameTextField>(BitmapTextFormats::MEDIUM_16_WHITE_LEFT, "personal_option.timer.description");
    _timerText = box->add<GameTextField>(BitmapTextFormats::MEDIUM_16_WHITE_LEFT);
    updateTimer();
}

void PersonalOptionGroupBuyWindow::addOptions() {
    const auto row = column->add<toolkit::HorizontalGroup>(GAP);
    for (const auto& option : _group.options())
        row->add<PersonalOptionInGroup>(option.getPaymentOption());
    row->addEventListener(PersonalOptionInGroup::TRIGGERED, {this, &PersonalOptionGroupBuyWindow::showOffer});
}

void PersonalOptionGroupBuyWindow::initInstance() {
    FramedWindow::initInstance();
    corelib::Value::List ids;
    for (const auto& option : _group.options())
        ids.emplace_back(option.optionId());
    managers::UserProperties::sendEvent(
        "window", "personal options group", {{"group_id", _group.groupId()}, {"option_ids", ids}});
}

void PersonalOptionGroupBuyWindow::handleReadyForOpen() {
    if (_countdown) { // Not before: a session may end while the window waits for its turn.
        updateTimer();
        TimeController::addSecondsHandler({this, &PersonalOptionGroupBuyWindow::updateTimer});
        TimeController::registerCountdownCompleteHandler({this, &PersonalOptionGroupBuyWindow::close}, *_countdown);
    }
    FramedWindow::handleReadyForOpen();
    audio::SoundsManager::getInstance().playSoundEffect("banner_sale");
}

void PersonalOptionGroupBuyWindow::updateTimer() {
    _timerText->setText(corelib::StringUtil::secondsToTimeString(_countdown->countdown()));
}

void PersonalOptionGroupBuyWindow::showOffer(platform::Event& event) {
    event.stopImmediatePropagation();
    const auto& option = *dynamic_cast<const PersonalOptionInGroup&>(*event.target()).paymentOption();
    navigation::ScreenManager::getInstance().openScreenByName(ScreenNames::PAYMENT_OPTION_INFO,
        std::make_shared<navigation::PaymentOptionInfoScreenParams>(option.billing_option().option_id(), _countdown));
    close();
}

} // namespace game::ui
