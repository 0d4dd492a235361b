#include "game/screens/shop/JackpotInfoView.h"

#include "display/Tween.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/SlotsManager.h"
#include "game/screens/Margins.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "proto/Amounts.h"
#include "proto/common.pb.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/ScaleImage.h"

#include <cstdio>
#include <ctime>

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;
using managers::SlotsManager;
using proto::common::Resources;
using toolkit::Borders;
using toolkit::HorizontalAlign;
using toolkit::HorizontalGroup;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double GAP = 15;
constexpr double WORDS_GAP = 10;
constexpr double BOX_WIDTH = 700, BOX_HEIGHT = 115;

constexpr double UPDATE_INTERVAL = 3;
constexpr double REWARD_SECONDS = 4;
constexpr double FADE_SECONDS = 0.15;
constexpr double FADE_WAY = 30;

/// The same day everywhere, as the language writes it.
std::string shortDate(int timestamp) {
    const std::time_t time = timestamp;
    std::tm date{};
    gmtime_r(&time, &date);
    char text[16];
    return {
        text, std::strftime(text, sizeof text, dic().getCurrentLangCode() == "en" ? "%m/%d/%y" : "%d.%m.%y", &date)};
}

} // namespace

JackpotInfoView::JackpotInfoView() : VerticalGroup(GAP, HorizontalAlign::CENTER) {}

void JackpotInfoView::createChildren() {
    VerticalGroup::createChildren();
    addCurrent();
    addLast();
}

void JackpotInfoView::addCurrent() {
    const auto row = add<HorizontalGroup>(WORDS_GAP, VerticalAlign::CENTER);
    row->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE, "shop.slots.jackpot");
    if (const auto diamonds = dic().getResource(Resources::DIAMONDS))
        row->add<ui::RecordImage>(diamonds->medium_icon());
    _valueText = row->add<GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE);
}

void JackpotInfoView::addLast() {
    _box = add<toolkit::SimpleGroup>();
    _box->setPixelPerfect(false);
    _box->setSize(BOX_WIDTH, BOX_HEIGHT);
    _lastJackpot = _box->add<toolkit::SimpleGroup>();
    _lastJackpot->setSize(BOX_WIDTH, BOX_HEIGHT);
    _lastJackpot->setVisible(false); // Until somebody is known to have won one.
    _lastJackpot->add<toolkit::ScaleImage>(ui::textureOf("shop.slots.jackpot_bg"))->fill();

    const auto lines = _lastJackpot->add<VerticalGroup>(0, HorizontalAlign::CENTER);
    lines->center();
    const auto first = lines->add<HorizontalGroup>(WORDS_GAP, VerticalAlign::CENTER);
    first->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "slot_machine.prev_jackpot.text_1");
    _lastAmounts = first->add<ui::ResourcesView>(BitmapTextFormats::MEDIUM_30_ORANGE);
    first->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "slot_machine.prev_jackpot.text_2");
    _lastWinnerText = lines->add<GameTextField>(BitmapTextFormats::MEDIUM_32_YELLOW);
}

void JackpotInfoView::initInstance() {
    VerticalGroup::initInstance();
    auto& slots = SlotsManager::getInstance();
    slots.addEventListener(SlotsManager::SLOT_MACHINE_INFO_CHANGED, {this, &JackpotInfoView::handleInfo});
    slots.getSlotMachineInfo();
}

// --- The jackpot ---

void JackpotInfoView::handleInfo(platform::Event& event) {
    const Info& info = *SlotsManager::infoOf(event);
    showLastJackpot(info);
    showJackpot({info.curr_jackpot_value().begin(), info.curr_jackpot_value().end()});
}

void JackpotInfoView::showLastJackpot(const Info& info) {
    _lastJackpot->setVisible(info.has_last_jackpot_user());
    _lastAmounts->setResources(core::ResourcesData(info.last_jackpot_value()));
    _lastWinnerText->setText(info.last_jackpot_user().nick() + "  " + shortDate(info.last_jackpot_ts()));
}

void JackpotInfoView::showJackpot(const std::vector<float>& values) {
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", values.size() < Resources::DIAMONDS ? 0 : values[Resources::DIAMONDS - 1]);
    _valueText->setText(text);
    _nextRequest.stop();
    _nextRequest = FrameClock::game().delayCall({this, &JackpotInfoView::requestValue}, UPDATE_INTERVAL);
}

void JackpotInfoView::requestValue() {
    SlotsManager::getInstance().getJackpotValue({this, &JackpotInfoView::showJackpot});
}

void JackpotInfoView::setFrozen(bool isFrozen) {
    if (std::exchange(_isFrozen, isFrozen) == isFrozen)
        return;
    if (isFrozen)
        _nextRequest.stop();
    else
        requestValue();
}

// --- The player's own winnings ---

void JackpotInfoView::showReward(const proto::common::Reward* reward) {
    changeTo(reward ? SlotsRewardView::create(*reward) : nullptr);
    _hiding.stop();
    if (_nextReward)
        _hiding = FrameClock::game().delayCall({this, [this] { changeTo(nullptr); }}, REWARD_SECONDS);
}

toolkit::SmartDisplayObjectContainer& JackpotInfoView::shownView() const {
    return _reward ? static_cast<toolkit::SmartDisplayObjectContainer&>(*_reward) : *_lastJackpot;
}

void JackpotInfoView::changeTo(std::shared_ptr<SlotsRewardView> reward) {
    _nextReward = std::move(reward);
    auto& leaving = shownView();
    FrameClock::game().removeTweens(&leaving);
    leaving.margin().setTo(0);
    leaving.setAlpha(1);
    FrameClock::game().tween(&leaving, FADE_SECONDS).fadeTo(0);
    moveMargin(leaving, &Borders::setBottom, 0, FADE_WAY, FADE_SECONDS, TransitionFunctions::easeIn)
        .onComplete({this, &JackpotInfoView::showNext});
}

void JackpotInfoView::showNext() {
    if (_reward)
        _reward->removeFromParent(true);
    _reward = std::exchange(_nextReward, nullptr);
    if (_reward) {
        _box->addChild(_reward);
        _reward->center();
    }
    auto& coming = shownView();
    coming.margin().setTo(0);
    coming.setAlpha(0);
    FrameClock::game().tween(&coming, FADE_SECONDS).fadeTo(1);
    moveMargin(coming, &Borders::setTop, FADE_WAY, 0, FADE_SECONDS, TransitionFunctions::easeOut);
}

} // namespace game::screens
