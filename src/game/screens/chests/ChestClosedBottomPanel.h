#pragma once

#include "game/managers/TimerChestsManager.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/buttons/VideoAdButton.h"
#include "game/ui/text/BottomTextPanel.h"

namespace game::screens {

/// Says how the chest opens, and when, and has the button that does it.
class ChestClosedBottomPanel : public toolkit::HorizontalGroup {
public:
    using TimerChestPtr = std::shared_ptr<const managers::TimerChestData>;

    const std::shared_ptr<ui::GreenPriceButton>& openButton() const { return _openButton; }

protected:
    /// Null: it opens at once.
    explicit ChestClosedBottomPanel(TimerChestPtr timerChest) : _timerChest(std::move(timerChest)) {}
    void createChildren() override;
    void initInstance() override;

private:
    void showReady();
    void showLocked();
    void showUnlocking();
    void offerVideo();
    void updateTimer();

    TimerChestPtr _timerChest;
    std::shared_ptr<ui::BottomTextPanel> _panel;
    std::shared_ptr<ui::GreenPriceButton> _openButton;
    std::shared_ptr<ui::VideoAdButton> _videoButton; ///< Goes with its tap.
};

} // namespace game::screens
