#pragma once

#include "game/ui/offers/TilesStrip.h"

namespace game::screens {

/// What the prizes of tournaments can buy.
class TournamentShopPage : public ui::TilesStrip {
protected:
    TournamentShopPage() = default;
    void initInstance() override;

private:
    void showItems();
    void handleItemsChanged();
    void handleItemPicked(platform::Event& event);
};

} // namespace game::screens
