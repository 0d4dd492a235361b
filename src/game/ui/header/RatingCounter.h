#pragma once

#include "game/ui/header/HeaderCounter.h"

namespace game::ui {

/// The player's rating. Nobody can buy it.
class RatingCounter : public HeaderCounter {
protected:
    RatingCounter() = default;
    void initInstance() override;

private:
    void update() override;
};

} // namespace game::ui
