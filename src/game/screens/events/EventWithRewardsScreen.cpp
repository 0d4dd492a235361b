#include "game/screens/events/EventWithRewardsScreen.h"

#include "game/data/EventsConsts.h"
#include "game/data/RewardsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/screens/RewardsPlate.h"
#include "game/ui/RecordImage.h"
#include "game/ui/rewards/RewardCardsProvider.h"
#include "proto/dictionary/progress.pb.h"

#include <algorithm>

namespace game::screens {

using data::RewardsUtils;
using ui::BitmapTextFormats;
using Kind = proto::common::reward::Id;

namespace {

constexpr double MEDAL_GAP = 20;

} // namespace

EventWithRewardsScreen::Rewards EventWithRewardsScreen::getRewards() const {
    const auto& rewards = event()->userEvent().rewards();
    return {rewards.begin(), rewards.end()};
}

/// A medal stands beside what it brings. Minutes less for a chest have no card: a few words say it.
void EventWithRewardsScreen::addContent(toolkit::SimpleGroup& area) {
    const Rewards rewards = getRewards();
    std::vector<std::shared_ptr<display::DisplayObject>> views;
    if (const auto medal = dic().getMedal(tag(data::EventsConsts::META_MEDAL))) {
        const auto picture = platform::create<ui::RecordImage>(medal->icon());
        picture->margin().setRight(MEDAL_GAP);
        views.push_back(picture);
    }
    ui::RewardCardsProvider cards(rewards);
    while (cards.length() > 0)
        views.push_back(cards.createNextView());
    if (views.empty()) {
        const auto minutes = std::ranges::find(rewards, int(Kind::UNLOCKABLE_CONTAINER_ADVANCED),
            [](const auto& reward) { return int(reward.reward_id()); });
        if (minutes != rewards.end() && minutes->params_size() > 0 && minutes->params(0) > 0)
            views.push_back(platform::create<ui::GameTextField>(
                BitmapTextFormats::MEDIUM_40_WHITE, "unlockable_container_advanced"));
    }
    if (views.empty())
        return;
    const auto plate = area.add<RewardsPlate>();
    plate->center();
    plate->title().setTextProvider([this] { return titleText(); });
    for (auto& view : views)
        plate->addReward(std::move(view));
}

void EventWithRewardsScreen::addReceived(corelib::Properties& properties, const Rewards& rewards) {
    corelib::Value::List items;
    for (const auto& item : RewardsUtils::getItemQuantities(rewards)) {
        items.emplace_back(item.artikulId);
        items.emplace_back(item.itemQuantity);
    }
    properties.set("received_items", std::move(items));
    RewardsUtils::getResourcesData(rewards).addToLogProperties(properties, "received");
}

} // namespace game::screens
