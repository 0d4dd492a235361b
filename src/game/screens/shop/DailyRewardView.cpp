#include "game/screens/shop/DailyRewardView.h"

#include "game/ui/rewards/RewardItemViewsProvider.h"

namespace game::screens {

namespace {

constexpr double SIZE = 110;

} // namespace

void DailyRewardView::createChildren() {
    SimpleGroup::createChildren();
    _background = add<ui::GameImage>();
    _background->setSize(SIZE, SIZE);
    _rewardHolder = add<toolkit::SimpleGroup>();
    _rewardHolder->center();
    setState(State::NORMAL);
}

void DailyRewardView::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
}

void DailyRewardView::setState(State state) {
    _background->setTextureKey(state == State::TAKEN     ? "shop.daily_rewards.slot_taken"
                               : state == State::CURRENT ? "shop.daily_rewards.slot_current"
                                                         : "item.slot_bg");
}

void DailyRewardView::setRewards(const data::RewardList& rewards) {
    _rewardHolder->removeAllChildren(true);
    if (const auto view = ui::RewardItemViewsProvider(rewards).createNextView())
        _rewardHolder->addChild(view);
}

} // namespace game::screens
