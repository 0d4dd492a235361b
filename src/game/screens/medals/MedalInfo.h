#pragma once

#include "game/core/Waiting.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace proto::main::dictionaryData {
class Medal;
}

namespace game::screens {

/// One medal: what it is for, how far the player is, and what he gets for the next step. Empty until it is near.
class MedalInfo : public toolkit::SimpleGroup {
public:
    using MedalPtr = std::shared_ptr<const proto::main::dictionaryData::Medal>;
    static constexpr double WIDTH = 460;

    /// Whether the player may see it soon.
    void setNear(bool isNear);

protected:
    explicit MedalInfo(MedalPtr medal) : _medal(std::move(medal)) {}
    void initInstance() override;
    void destroy() override;

private:
    void fillCard();
    void updateInfo();
    void takeReward();
    void handleMedalChanged(platform::Event& event);

    MedalPtr _medal;
    std::shared_ptr<ui::GameTextField> _levelText;
    std::shared_ptr<toolkit::Group> _rewardsGroup;
    std::shared_ptr<toolkit::SimpleGroup> _footer; ///< The progress, the button that gives the reward, or a last word.
    std::shared_ptr<ui::SmallGreenTextButton> _takeButton;
    core::Waiting _waiting; ///< Until the medal has moved on.
};

} // namespace game::screens
