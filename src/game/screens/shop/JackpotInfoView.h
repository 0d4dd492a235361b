#pragma once

#include "display/FrameClock.h"
#include "game/screens/shop/SlotsReward.h"
#include "game/ui/resources/ResourcesView.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace proto::daily {
class getSlotMachineInfo_Response;
}

namespace game::screens {

/// How much lies in the jackpot right now, and below it who won the last one. What the player has won himself takes
/// that place for a moment.
class JackpotInfoView : public toolkit::VerticalGroup {
public:
    /// True: the value stays as it is, while the player's own jackpot is being played.
    void setFrozen(bool isFrozen);
    /// Null when nothing was won.
    void showReward(const proto::common::Reward* reward);

protected:
    JackpotInfoView();
    void createChildren() override;
    void initInstance() override;

private:
    using Info = proto::daily::getSlotMachineInfo_Response;

    void addCurrent();
    void addLast();
    void handleInfo(platform::Event& event);
    void showLastJackpot(const Info& info);
    void showJackpot(const std::vector<float>& values);
    void requestValue();

    void changeTo(std::shared_ptr<SlotsRewardView> reward);
    void showNext();
    toolkit::SmartDisplayObjectContainer& shownView() const;

    std::shared_ptr<ui::GameTextField> _valueText;
    std::shared_ptr<toolkit::SimpleGroup> _box;
    std::shared_ptr<toolkit::SimpleGroup> _lastJackpot;
    std::shared_ptr<ui::ResourcesView> _lastAmounts;
    std::shared_ptr<ui::GameTextField> _lastWinnerText;

    bool _isFrozen = false;
    display::Scheduled _nextRequest;
    std::shared_ptr<SlotsRewardView> _reward; ///< In the place of the last jackpot, for a while.
    std::shared_ptr<SlotsRewardView> _nextReward;
    display::Scheduled _hiding;
};

} // namespace game::screens
