#include "game/screens/shop/SlotsReward.h"

#include "game/data/RewardsUtils.h"
#include "game/ui/rewards/ItemRewardView.h"
#include "game/ui/rewards/ResourceRange.h"
#include "proto/Amounts.h"
#include "proto/common.pb.h"

#include <algorithm>

namespace game::screens {

using data::RewardsUtils;
using platform::create;
using ui::BitmapTextFormats;
using ui::ResourceRange;
using Kind = proto::common::reward::Id;
using View = std::shared_ptr<toolkit::SmartDisplayObjectContainer>;

namespace {

constexpr double GAP = 20;

View createResource(const data::ResourceRangeData& resource, SlotsNumbers numbers) {
    const auto view = create<ResourceRange>(BitmapTextFormats::MEDIUM_40_WHITE, ResourceRange::Icon::MEDIUM);
    view->setShortValue(numbers == SlotsNumbers::SHORT);
    view->setResource(resource);
    return view;
}

/// Of what can't be stacked there are as many items as pieces.
View createItem(const std::vector<std::shared_ptr<data::ItemData>>& items) {
    if (items.empty() || !items.front()->artikulDic())
        return nullptr;
    const auto& first = items.front();
    first->quantity = first->isStackable()
                          ? first->currentDurab()
                          : int(std::ranges::count(items, first->artikulId(), &data::ItemData::artikulId));
    const auto view = create<ui::ItemRewardView>(BitmapTextFormats::MEDIUM_40_WHITE);
    view->setPrefix("x");
    view->setItem(first);
    return view;
}

} // namespace

View createSlotsReward(const proto::common::Reward& reward, SlotsNumbers numbers) {
    const std::vector<proto::common::Reward> only{reward};
    switch (reward.reward_id()) {
    case Kind::JACKPOT: {
        const int diamonds = proto::Amounts::at(reward.params(), proto::common::Resources::DIAMONDS);
        return createResource({proto::common::Resources::DIAMONDS, diamonds, diamonds}, numbers);
    }
    case Kind::RESOURCES: {
        const auto resources = RewardsUtils::getResourcesRange(only);
        return resources.empty() ? nullptr : createResource(resources.front(), numbers);
    }
    case Kind::ARTIKULS:
    case Kind::GIVE_ARTIKUL_UNBOUNDED:
    case Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED:
    case Kind::GIVE_UNLOCKABLE_CONTAINER:
        return createItem(RewardsUtils::getItems(only));
    default:
        return nullptr;
    }
}

std::shared_ptr<SlotsRewardView> SlotsRewardView::create(const proto::common::Reward& reward) {
    auto value = createSlotsReward(reward, SlotsNumbers::FULL);
    return value ? platform::create<SlotsRewardView>(std::move(value)) : nullptr;
}

SlotsRewardView::SlotsRewardView(View value)
    : HorizontalGroup(GAP, toolkit::VerticalAlign::CENTER), _value(std::move(value)) {}

void SlotsRewardView::createChildren() {
    HorizontalGroup::createChildren();
    add<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE, "shop.slots.reward");
    addChild(_value);
}

} // namespace game::screens
