#pragma once

#include "game/core/ResourcesData.h"
#include "game/data/RewardList.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

/// Offers a video, and says what watching it brings. It goes with its tap.
class VideoAdButton : public PlainButton {
protected:
    VideoAdButton(const data::RewardList& rewards, platform::Callback<void()> watch);
    void createChildren() override;
    void handleTriggered() override;
    void dispatchRequiredEvent() override {} // Who holds it hears of the video from the service.

private:
    void addReward();

    std::string _textReward; ///< Tickets or minutes: a number and its unit.
    core::ResourcesData _resourcesReward;
    platform::Callback<void()> _watch;
    std::shared_ptr<toolkit::VerticalGroup> _column;
};

} // namespace game::ui
