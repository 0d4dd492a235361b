#include "game/screens/tournament/SeriesRewardsList.h"

#include "game/ui/GameImage.h"
#include "game/ui/rewards/RewardItemViewsProvider.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

namespace game::screens {

using ui::BitmapTextFormats;

namespace {

constexpr double CELL_PADDING = 14;
constexpr double CELLS_GAP = 16;
constexpr double HEIGHT = 185;

class Cell : public toolkit::VerticalGroup {
public:
    void setWins(int wins) {
        const bool isSelected = wins >= _reward.min_score() && wins <= _reward.max_score();
        if (std::exchange(_isSelected, isSelected) != isSelected)
            _bar->setTexture(ui::textureOf(isSelected ? "shop.daily_rewards.slot_current" : "item.slot_bg"));
    }

protected:
    explicit Cell(proto::main::RangeReward reward)
        : VerticalGroup(5, toolkit::HorizontalAlign::CENTER), _reward(std::move(reward)) {}
    void createChildren() override {
        VerticalGroup::createChildren();
        const auto box = add<toolkit::SimpleGroup>();
        _bar = box->add<toolkit::ScaleImage>(ui::textureOf("item.slot_bg"));
        _bar->fill().onLayer(1);
        const auto rewards = box->add<toolkit::HorizontalGroup>(CELL_PADDING);
        rewards->margin().setTo(CELL_PADDING, CELL_PADDING, CELL_PADDING, CELL_PADDING);
        ui::RewardItemViewsProvider views(_reward.rewards());
        while (views.length() > 0) {
            const auto view = views.createNextView();
            view->onLayer(2);
            rewards->addChild(view);
        }
        const auto wins = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_28_WHITE);
        wins->setTextKey("tournament.reward_series", "x" + std::to_string(_reward.min_score()));
        wins->onLayer(2);
    }

private:
    proto::main::RangeReward _reward;
    bool _isSelected = false;
    std::shared_ptr<toolkit::ScaleImage> _bar;
};

} // namespace

void SeriesRewardsList::createChildren() {
    VerticalGroup::createChildren();
    add<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_GRADIENT, "tournament.series_title");
    const auto window = add<toolkit::HorizontalScrollableGroup>();
    window->fillWidth();
    window->setHeight(HEIGHT);
    window->setHAlign(toolkit::HorizontalAlign::CENTER);
    _row = platform::create<toolkit::HorizontalGroup>(CELLS_GAP);
    _row->setRenderByLayersEnabled(true);
    window->addContentObject(_row);
}

void SeriesRewardsList::show(const Rewards& rewards, int wins) {
    _row->removeAllChildren(true);
    for (const auto& reward : rewards)
        _row->add<Cell>(reward);
    setWins(wins);
}

void SeriesRewardsList::setWins(int wins) {
    for (const auto& cell : _row->children())
        static_cast<Cell&>(*cell).setWins(wins);
}

} // namespace game::screens
