#pragma once

#include "game/core/InputLock.h"
#include "game/screens/chests/IChestOpeningState.h"
#include "game/ui/GameImage.h"
#include "game/ui/rewards/ChestCardsAndInfoProvider.h"

#include <optional>

namespace game::screens {

class ChestItemInfo;
class ChestOpeningBottomPanel;
class RollRewardsCardsView;

/// For each reward a strip of cards rolls by below an arrow, slower and slower, until it stops at the one that is won.
class ChestOpeningRollRewardsState : public IChestOpeningState {
public:
    bool parseRewards(
        const std::vector<proto::common::RefundedReward>& rewards, std::map<int, int> quantitiesByArtikulId) override;
    void startShowingRewards() override;

protected:
    ChestOpeningRollRewardsState(std::shared_ptr<data::ItemData> chest, platform::Callback<void()> close)
        : _chest(std::move(chest)), _close(std::move(close)) {}
    void createChildren() override;
    void initInstance() override;

private:
    void prepareRoll();
    void roll();
    void handleRolled();
    void settle(double offset);
    void complete();
    void goOn();

    std::shared_ptr<data::ItemData> _chest;
    platform::Callback<void()> _close;
    std::shared_ptr<RollRewardsCardsView> _strip;
    std::shared_ptr<ui::GameImage> _arrow;
    std::shared_ptr<toolkit::SimpleGroup> _wonCardHolder;
    std::shared_ptr<ChestItemInfo> _info;
    std::shared_ptr<ChestOpeningBottomPanel> _bottomPanel;

    std::optional<ui::ChestCardsAndInfoProvider> _queue;
    ui::Card3D::CardPtr _wonCard;
    std::shared_ptr<void> _heldAmount; ///< Until it is won to the eye.
    int _cardsToTarget = 0;
    int _passedCards = 0; ///< With a click for each.
    core::InputLock _inputLock;
};

} // namespace game::screens
