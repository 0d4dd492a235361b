#include "game/screens/shop/ShopDailyRewardsView.h"

#include "corelib/StringUtil.h"
#include "game/managers/SlotsManager.h"
#include "game/ui/background/Plate.h"
#include "proto/common.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::screens {

using managers::SlotsManager;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using toolkit::TimeController;
using toolkit::VerticalGroup;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr int TOTAL_REWARDS = 28;
constexpr int REWARDS_PER_LINE = 7;
constexpr double GAP = 20, PLATES_GAP = 40;
constexpr double PADDING = 30;
constexpr double DESCRIPTION_WIDTH = 750;
constexpr double GIFT_WIDTH = 410, GIFT_TEXT_WIDTH = 370;
constexpr double GIFT_SCALE = 1.8;
constexpr double TITLE_TOP = 50, FOOT = 40;

std::shared_ptr<GameTextField> addCentredText(toolkit::Group& group, double width, const std::string& key) {
    const auto text = group.add<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE.centred(), key);
    text->setWidth(width);
    return text;
}

} // namespace

ShopDailyRewardsView::ShopDailyRewardsView() : HorizontalGroup(PLATES_GAP, toolkit::VerticalAlign::CENTER) {}

void ShopDailyRewardsView::createChildren() {
    HorizontalGroup::createChildren();
    addCalendar();
    addTodaysGift();
}

void ShopDailyRewardsView::addCalendar() {
    const auto panel = add<toolkit::SimpleGroup>();
    ui::addPlate(*panel);
    const auto column = panel->add<VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->place(Anchor::CENTER, {PADDING, PADDING, PADDING, PADDING});
    for (int line = 0; line < TOTAL_REWARDS / REWARDS_PER_LINE; ++line) {
        const auto row = column->add<HorizontalGroup>(GAP);
        for (int i = 0; i < REWARDS_PER_LINE; ++i)
            _days.push_back(row->add<DailyRewardView>());
    }
    addCentredText(*column, DESCRIPTION_WIDTH, "shop.daily.description");
}

void ShopDailyRewardsView::addTodaysGift() {
    const auto panel = add<toolkit::SimpleGroup>();
    panel->setWidth(GIFT_WIDTH);
    panel->fillHeight();
    ui::addPlate(*panel);
    _title = addCentredText(*panel, GIFT_TEXT_WIDTH, "");
    _title->place(Anchor::TOP, {.top = TITLE_TOP});
    _todaysGift = panel->add<DailyRewardView>();
    _todaysGift->setState(DailyRewardView::State::CURRENT);
    _todaysGift->setScale(GIFT_SCALE);
    _todaysGift->center();

    _takeButton = panel->add<ui::SmallGreenTextButton>();
    _takeButton->setTextKey("slot_machine.get_reward_btn.label");
    _takeButton->place(Anchor::BOTTOM, {.bottom = FOOT});
    _takeButton->addEventListener(ui::SmallGreenTextButton::TRIGGERED, {this, &ShopDailyRewardsView::takeReward});
    _timer = panel->add<VerticalGroup>(0, HorizontalAlign::CENTER);
    _timer->place(Anchor::BOTTOM, {.bottom = FOOT});
    addCentredText(*_timer, GIFT_TEXT_WIDTH, "shop.daily.timer");
    _timerText = _timer->add<GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE);
}

void ShopDailyRewardsView::initInstance() {
    HorizontalGroup::initInstance();
    auto& slots = SlotsManager::getInstance();
    slots.addEventListener(SlotsManager::USING_INFO_UPDATED, {this, &ShopDailyRewardsView::updateData});
    slots.addEventListener(SlotsManager::DAILY_REWARDS_UPDATED, {this, &ShopDailyRewardsView::handleRewardsLoaded});
    updateData();
    setContentReady(false);
    slots.updateDailyRewards();
}

void ShopDailyRewardsView::destroy() {
    _waiting.end();
    HorizontalGroup::destroy();
}

void ShopDailyRewardsView::handleRewardsLoaded() {
    const auto& rewards = SlotsManager::getInstance().dailyRewards();
    for (size_t i = 0; i < std::min(_days.size(), rewards.size()); ++i)
        _days[i]->setRewards(rewards[i].rewards());
    updateTodaysGift();
    setContentReady(true);
}

/// Also after checks of the time and changes of the free spins, while a gift may be on its way.
void ShopDailyRewardsView::updateData() {
    const auto& slots = SlotsManager::getInstance();
    const bool isWaiting = slots.hasDailyReward();
    if (!isWaiting)
        _waiting.end();
    _takeButton->setVisible(isWaiting);
    _timer->setVisible(!isWaiting);
    using State = DailyRewardView::State;
    for (int i = 0; i < TOTAL_REWARDS; ++i)
        _days[size_t(i)]->setState(i < slots.continuousTimes()    ? State::TAKEN
                                   : i == slots.continuousTimes() ? State::CURRENT
                                                                  : State::NORMAL);
    updateTodaysGift();

    TimeController::removeSecondsHandler({this, &ShopDailyRewardsView::updateTimer});
    if (!isWaiting) {
        TimeController::addSecondsHandler({this, &ShopDailyRewardsView::updateTimer});
        updateTimer();
    }
}

/// When it has been taken, the next one is shown, and after the last one the first one.
void ShopDailyRewardsView::updateTodaysGift() {
    const auto& slots = SlotsManager::getInstance();
    _title->setTextKey(
        slots.hasDailyReward() ? "shop.daily_rewards.title_not_collected" : "shop.daily_rewards.title_collected");
    const auto& rewards = slots.dailyRewards();
    _todaysGift->setRewards(
        rewards.empty() ? data::RewardList(std::vector<proto::common::Reward>())
                        : data::RewardList(rewards[size_t(slots.continuousTimes()) % rewards.size()].rewards()));
}

void ShopDailyRewardsView::updateTimer() {
    _timerText->setText(corelib::StringUtil::secondsToTimeString(SlotsManager::getInstance().dailyRewardBacktimer()));
}

void ShopDailyRewardsView::takeReward() {
    _waiting.begin();
    SlotsManager::getInstance().giveDailyReward();
}

} // namespace game::screens
