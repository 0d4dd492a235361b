#pragma once

#include "display/FrameClock.h"
#include "game/core/ResourcesData.h"
#include "game/core/Waiting.h"
#include "game/screens/shop/JackpotInfoView.h"
#include "game/screens/shop/WheelsView.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/buttons/VideoAdButton.h"

#include <optional>

namespace game::screens {

/// The wheels of fortune. The server draws and gives; here it is played, and only then told.
class ShopSlotsView : public toolkit::HorizontalGroup {
protected:
    ShopSlotsView();
    void createChildren() override;
    void initInstance() override;
    void destroy() override;

private:
    using Reward = proto::common::Reward;

    void addMachine();
    void offerVideo();
    void updatePrice();
    void updateCountdown();

    void spin();
    void handleDrawn(const std::vector<int>& symbols, const Reward* reward);
    void handleRefused();
    void handleWheelsRest();
    void handleInfo(platform::Event& event);
    void handleJackpotTaken();
    void showWonReward();

    std::shared_ptr<JackpotInfoView> _jackpotInfo;
    std::shared_ptr<WheelsView> _wheels;
    std::shared_ptr<ui::GameTextField> _spinsText;
    std::shared_ptr<ui::GameTextField> _spinsValue; ///< How many, or the time until the next one.
    std::shared_ptr<toolkit::HorizontalGroup> _buttons;
    std::shared_ptr<ui::GreenPriceButton> _spinButton;
    std::shared_ptr<ui::VideoAdButton> _videoButton; ///< Goes with its tap.

    // The spin that is being played. However it ends, all is given back with these.
    core::Waiting _waiting; ///< For where the wheels stop.
    core::InputLock _inputLock;
    std::shared_ptr<void> _heldAmounts;
    core::ResourcesData _price; ///< As it was when the player agreed to it.
    std::shared_ptr<Reward> _reward;
    bool _isWinnerAwaited = false; ///< How much a jackpot was is known when the server names the player.
    display::Scheduled _winnerPatience;
    bool _isInfoOld = false; ///< Somebody took the jackpot meanwhile.
};

} // namespace game::screens
