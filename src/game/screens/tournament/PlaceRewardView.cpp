#include "game/screens/tournament/PlaceRewardView.h"

#include "game/ui/GameImage.h"
#include "game/ui/rewards/RewardItemViewsProvider.h"

namespace game::screens {

using toolkit::Anchor;

namespace {

constexpr double MARGIN = 50;
constexpr double REWARDS_GAP = 10;

} // namespace

void PlaceRewardView::createChildren() {
    SimpleGroup::createChildren();
    _background = add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"));
    _background->fill().onLayer(1);
    _places = add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_46_WHITE);
    _places->place(Anchor::LEFT, {.left = MARGIN}).onLayer(2);
    _rewards = add<toolkit::HorizontalGroup>(REWARDS_GAP);
    _rewards->place(Anchor::RIGHT, {.right = MARGIN});
}

void PlaceRewardView::initInstance() {
    SimpleGroup::initInstance();
    setSize(WIDTH, HEIGHT);
}

void PlaceRewardView::setReward(const Reward& reward) {
    _reward = reward;
    const std::string first = std::to_string(reward.min_position());
    _places->setText(
        reward.min_position() == reward.max_position() ? first : first + "-" + std::to_string(reward.max_position()));
    _rewards->removeAllChildren(true);
    ui::RewardItemViewsProvider views(reward.rewards());
    while (views.length() > 0) {
        const auto view = views.createNextView();
        view->onLayer(3);
        _rewards->addChild(view);
    }
}

void PlaceRewardView::setPlayerPlace(int place) {
    const bool isSelected = place >= _reward.min_position() && place <= _reward.max_position();
    if (std::exchange(_isSelected, isSelected) != isSelected)
        _background->setTexture(ui::textureOf(isSelected ? "round_bg.big_gold" : "round_bg.big"));
}

} // namespace game::screens
