#pragma once

#include "game/ui/header/HeaderCounter.h"

namespace game::ui {

/// The player's rating. Nobody can buy it.
class RatingCounter : public HeaderCounter {
public:
    void setAutoUpdate(bool isFollowing) override;

protected:
    RatingCounter() = default;
    void initInstance() override;

private:
    void update();
};

} // namespace game::ui
