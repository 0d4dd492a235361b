#pragma once

#include "display/FrameClock.h"
#include "game/core/Waiting.h"
#include "game/managers/TimerChestsManager.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/chests/ChestFrame.h"

#include <map>

namespace game::ui {
class ChestInfo;
}

namespace game::screens {

class ChestClosedBottomPanel;
class ChestStage;

/// The chest before it is opened: beside it what it may hold, below it how it opens. When the server has given what is
/// in it, it springs open and leaves.
class ChestClosedState : public ChestFrame {
public:
    using Params = navigation::OpenChestScreenParams;
    using Rewards = std::vector<proto::common::RefundedReward>;
    /// What the player had before, by artikul.
    using Quantities = std::map<int, int>;

    platform::Callback<void(const Rewards& rewards, const Quantities& quantities)> opened;
    platform::Callback<void()> hidden;
    /// Nothing more is to come of this chest.
    platform::Callback<void()> finished;

    bool isOpened() const { return _isOpened; }

protected:
    explicit ChestClosedState(std::shared_ptr<const Params> params) : _params(std::move(params)) {}
    void createChildren() override;

private:
    /// A countdown is running or has yet to be started.
    bool isWaiting() const;
    void handleChestTap();
    void handleButton();
    void open(bool isNow);
    void handleRewards(const Rewards& rewards);
    void finish();
    void handleGone();
    void springOpen();
    void leave();
    void complete();

    std::shared_ptr<const Params> _params;
    std::shared_ptr<ChestStage> _stage;
    std::shared_ptr<ui::ChestInfo> _info;
    std::shared_ptr<ChestClosedBottomPanel> _bottomPanel;
    Quantities _quantities;
    bool _isOpened = false;
    core::Waiting _waiting;      ///< For what the server says, then for the animation.
    core::InputLock _movingLock; ///< While it opens and leaves.
};

} // namespace game::screens
