#pragma once

#include "display/FrameClock.h"
#include "game/core/InputLock.h"
#include "game/screens/chests/IChestOpeningState.h"
#include "game/ui/rewards/ChestCardsAndInfoProvider.h"

#include <optional>

namespace game::screens {

class ChestItemInfo;
class ChestOpeningBottomPanel;

/// Card after card: each is turned up, and a tap takes it away and turns up the next one. Who is in a hurry need not
/// wait for anything.
class ChestOpeningState : public IChestOpeningState {
public:
    bool parseRewards(
        const std::vector<proto::common::RefundedReward>& rewards, std::map<int, int> quantitiesByArtikulId) override;
    void startShowingRewards() override;

protected:
    ChestOpeningState(std::shared_ptr<data::ItemData> chest, platform::Callback<void()> close)
        : _chest(std::move(chest)), _close(std::move(close)) {}
    void createChildren() override;

private:
    void showNext();
    void prepareNext();
    void showInfo();
    void hideInfo();
    void handleFlipped();
    void showRefund();
    void handleTap();

    std::shared_ptr<data::ItemData> _chest;
    platform::Callback<void()> _close;
    std::shared_ptr<toolkit::SimpleGroup> _nextHolder;
    std::shared_ptr<toolkit::SimpleGroup> _currentHolder;
    std::shared_ptr<ChestItemInfo> _info;
    std::shared_ptr<ChestOpeningBottomPanel> _bottomPanel;

    std::optional<ui::ChestCardsAndInfoProvider> _queue;
    ui::ChestRewardQueueItem _current;
    bool _isCardDisappearing = false;
    core::InputLock _inputLock;
};

} // namespace game::screens
