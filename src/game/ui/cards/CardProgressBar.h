#pragma once

#include "display/FrameClock.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/progress/ImageProgressBar.h"

namespace game::ui {

/// How many copies of a card the player has, and how many its next level takes.
///
/// The card's face shows a full bar; what lies upon it covers the part that is missing.
class CardProgressBar : public toolkit::SimpleGroup {
public:
    void setMaximum(int requiredCount) { _cover->maximum = requiredCount; }
    /// Whether the count takes turns with the news that the card can grow.
    void setAnimateUpgradeText(bool isAnimated) { _isTextAnimated = isAnimated; }

    /// The callback comes last of all: with no time, within the call.
    void moveTo(int count, double seconds = 0, platform::Callback<void()> completeCallback = {});
    /// The card has grown as far as it can.
    void showMax();

protected:
    CardProgressBar() = default;
    void createChildren() override;

private:
    void showMissing(double missing);
    void resetTexts();
    void changeText();

    std::shared_ptr<toolkit::ImageProgressBar> _cover;
    std::shared_ptr<toolkit::HScale3Bar> _upgradeAvailableBar;
    std::shared_ptr<GameTextField> _countText;
    std::shared_ptr<GameTextField> _upgradeAvailableText;
    bool _isTextAnimated = true;
    display::Scheduled _textChange;
};

} // namespace game::ui
