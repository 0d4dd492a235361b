#pragma once

#include "game/data/ItemData.h"
#include "game/data/RewardData.h"
#include "game/ui/cards/Card3D.h"
#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::ui {

/// One thing as a large card, with its name and what is to be said of it. Any tap beside it closes the window.
class CardInfoWindow : public LayoutPopupContainer {
protected:
    CardInfoWindow(Card3D::CardPtr card, std::string title, std::string description);
    void createChildren() override;

private:
    Card3D::CardPtr _card;
    std::string _title;
    std::string _description;
};

/// With the number that the player has in all.
std::shared_ptr<CardInfoWindow> createItemInfoWindow(const std::shared_ptr<data::ItemData>& itemData);
/// The amount stands on the card; the text tells the balance.
std::shared_ptr<CardInfoWindow> createResourceInfoWindow(const data::ResourceRewardData& resource);
std::shared_ptr<CardInfoWindow> createIntervalRewardInfoWindow(const data::IntervalRewardData& intervalReward);

} // namespace game::ui
