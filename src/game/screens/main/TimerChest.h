#pragma once

#include "game/managers/TimerChestsManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/resources/ResourcesView.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// A place for one of the chests that open with time, and what can be done with the chest in it.
class TimerChest : public ui::PlainButton {
public:
    using ChestPtr = managers::TimerChestsManager::ChestPtr;

    /// Null leaves the place empty.
    void setChest(const ChestPtr& chest);
    /// One jump, from 0 to 1. A chest that waits for nobody stands still.
    void animate(double progress);
    /// It waits for the player.
    bool needAnimation() const { return _needAnimation; }

protected:
    TimerChest() = default;
    void createChildren() override;
    void initInstance() override;
    void handleTriggered() override;

private:
    void update();
    void showLocked();
    void updateTimer();
    void showBottomText(const std::string& key);
    void logState(const std::string& state);

    ChestPtr _chest;
    bool _needAnimation = false;
    std::string _loggedState;

    std::shared_ptr<ui::GameImage> _background;
    std::shared_ptr<toolkit::SimpleGroup> _content;
    std::shared_ptr<toolkit::HorizontalGroup> _timerRow;
    std::shared_ptr<ui::GameImage> _timerIcon;
    std::shared_ptr<ui::GameTextField> _timerText;
    std::shared_ptr<ui::RecordImage> _picture;
    std::shared_ptr<ui::GameTextField> _topText;
    std::shared_ptr<ui::GameTextField> _bottomText;
    std::shared_ptr<ui::ResourcesView> _openPrice;
};

} // namespace game::screens
