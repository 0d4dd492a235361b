#include "game/screens/rating/RatingResetRewardsView.h"

#include "game/data/ItemData.h"
#include "game/data/RewardsUtils.h"
#include "game/data/TimeUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/RatingManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/rating/LadderLayers.h"
#include "game/ui/RecordImage.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::screens {

using data::RewardsUtils;
using toolkit::HorizontalAlign;
using ui::BitmapTextFormats;
using Layers = LadderLayers;

namespace {

constexpr int CHESTS_PER_LINE = 3;
constexpr double CHEST_WIDTH = 190;
constexpr double CHEST_SIZE = 130;

/// What belongs to a place or a rating.
struct Prize {
    int sortOrder;
    std::string title;
    std::shared_ptr<data::ItemData> item; ///< Null when it is no item.
};

std::vector<Prize> allPrizes() {
    std::vector<Prize> prizes;
    const auto add = [&prizes](const auto& records) {
        for (const auto& record : records) {
            const auto items = RewardsUtils::getItems(std::vector{record->reward()});
            prizes.push_back({record->sort_order(), record->title(), items.empty() ? nullptr : items.front()});
        }
    };
    add(dic().ratingTopRewards());
    add(dic().ratingRewards());
    std::ranges::stable_sort(prizes, {}, &Prize::sortOrder);
    return prizes;
}

/// Tells at a tap what is in it.
class ResetChest : public toolkit::ButtonComponent {
protected:
    explicit ResetChest(Prize prize) : _prize(std::move(prize)) {}
    void createChildren() override {
        ButtonComponent::createChildren();
        const auto column = add<toolkit::VerticalGroup>(0, HorizontalAlign::CENTER);
        column->setWidth(CHEST_WIDTH);
        const auto title = column->add<ui::AutoFitTextField>(CHEST_WIDTH - 10, BitmapTextFormats::MEDIUM_28_WHITE);
        title->setText(_prize.title);
        title->onLayer(Layers::NAMES);
        if (const auto artikul = _prize.item ? _prize.item->artikulDic() : nullptr)
            column
                ->add<ui::RecordImage>(
                    artikul->has_container() ? artikul->container().picture() : artikul->picture(), CHEST_SIZE)
                ->onLayer(Layers::REWARDS);
    }
    void handleTriggered() override {
        ButtonComponent::handleTriggered();
        if (_prize.item && _prize.item->artikulDic() && _prize.item->artikulDic()->has_container())
            navigation::ScreenManager::getInstance().openScreenByName(
                ScreenNames::CHEST_INFO, std::make_shared<navigation::ChestInfoScreenParams>(_prize.item));
    }

private:
    Prize _prize;
};

} // namespace

void RatingResetRewardsView::createChildren() {
    VerticalGroup::createChildren();
    const auto line = add<toolkit::HorizontalGroup>(12);
    line->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_LIGHT_GRAY, "rating.rating_reset_title");
    _time = line->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_LIGHT_GRAY, "rating.rating_reset_rewards_title");
    addChests();
}

/// Only the first line may be short.
void RatingResetRewardsView::addChests() {
    const auto prizes = allPrizes();
    const size_t first = prizes.size() % CHESTS_PER_LINE;
    std::shared_ptr<toolkit::HorizontalGroup> line;
    for (size_t i = 0; i < prizes.size(); ++i) {
        if (i == 0 || i % CHESTS_PER_LINE == first)
            line = add<toolkit::HorizontalGroup>();
        line->add<ResetChest>(prizes[i]);
    }
}

void RatingResetRewardsView::initInstance() {
    VerticalGroup::initInstance();
    toolkit::TimeController::addSecondsHandler({this, &RatingResetRewardsView::updateTime});
    updateTime();
}

void RatingResetRewardsView::updateTime() {
    const auto* countdown = managers::RatingManager::getInstance().ratingResetBacktimer();
    _time->setText(data::TimeUtils::secondsToTimeString(countdown ? countdown->countdown() : 0, true, true));
}

} // namespace game::screens
