#pragma once

#include "game/ui/cards/Card.h"

namespace game::ui {

/// A subscription.
class IntervalRewardCard : public Card {
protected:
    explicit IntervalRewardCard(int intervalRewardId) : _intervalRewardId(intervalRewardId) {}
    void createChildren() override;

private:
    int _intervalRewardId;
};

} // namespace game::ui
