#include "game/ui/cards/IntervalRewardCard.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/offers.pb.h"

namespace game::ui {

void IntervalRewardCard::createChildren() {
    Card::createChildren();
    if (const auto reward = dic().getIntervalReward(_intervalRewardId))
        showFace(reward->small_icon());
}

} // namespace game::ui
