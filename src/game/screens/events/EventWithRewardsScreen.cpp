#include "game/screens/events/EventWithRewardsScreen.h"

#include "game/data/RewardsUtils.h"
#include "game/ui/GameImage.h"
#include "game/ui/rewards/RewardCardsProvider.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

#include <algorithm>

namespace game::screens {

using data::RewardsUtils;
using toolkit::HorizontalAlign;
using ui::BitmapTextFormats;
using Kind = proto::common::reward::Id;

namespace {

constexpr double PLATE_RIM = 14;
constexpr double PLATE_MARGIN = 20;
constexpr double GAP = 10;
constexpr double STRIP_WIDTH = 820;
constexpr double STRIP_MARGIN = 4;
constexpr double ENDS_MARGIN = 16;

} // namespace

EventWithRewardsScreen::Rewards EventWithRewardsScreen::getRewards() const {
    const auto& rewards = event()->userEvent().rewards();
    return {rewards.begin(), rewards.end()};
}

/// Minutes less for a chest have no card: a few words say it.
void EventWithRewardsScreen::addContent(toolkit::SimpleGroup& area) {
    const Rewards rewards = getRewards();
    std::vector<std::shared_ptr<display::DisplayObject>> views;
    ui::RewardCardsProvider cards(rewards);
    while (cards.length() > 0)
        views.push_back(cards.createNextView());
    if (views.empty()) {
        const auto minutes = std::ranges::find(rewards, int(Kind::UNLOCKABLE_CONTAINER_ADVANCED),
                                               [](const auto& reward) { return int(reward.reward_id()); });
        if (minutes != rewards.end() && minutes->params_size() > 0 && minutes->params(0) > 0)
            views.push_back(platform::create<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE,
                                                                "unlockable_container_advanced"));
    }
    if (!views.empty())
        addPlate(area, std::move(views));
}

void EventWithRewardsScreen::addPlate(toolkit::SimpleGroup& area,
                                      std::vector<std::shared_ptr<display::DisplayObject>> views) {
    const auto plate = area.add<toolkit::SimpleGroup>();
    plate->center();
    const auto background = plate->add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"));
    background->fill();
    background->margin().setTo(-PLATE_RIM);

    const auto column = plate->add<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->margin().setTo(0, 0, PLATE_MARGIN, PLATE_MARGIN);
    column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE)->setText(titleText());
    const auto strip = column->add<toolkit::HorizontalScrollableGroup>();
    strip->setWidth(STRIP_WIDTH);
    strip->margin().setTo(STRIP_MARGIN, STRIP_MARGIN, 0, 0);
    strip->setHAlign(HorizontalAlign::CENTER);
    strip->contentPadding().setTo(ENDS_MARGIN, ENDS_MARGIN, 0, 0);
    const auto row = platform::create<toolkit::HorizontalGroup>(GAP);
    row->setTouchable(false);
    row->setRenderByLayersEnabled(true);
    for (auto& view : views)
        row->addChild(std::move(view));
    strip->addContentObject(row);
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
