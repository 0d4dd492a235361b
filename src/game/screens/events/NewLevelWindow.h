#pragma once

#include "game/animation/AnimationContainer.h"
#include "game/data/EventData.h"
#include "game/ui/cards/Card3D.h"
#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::screens {

/// The player has reached a new level: its rewards turn up one after the other. A tap anywhere leads on.
class NewLevelWindow : public ui::LayoutPopupContainer {
protected:
    explicit NewLevelWindow(std::shared_ptr<data::EventData> event);
    void createChildren() override;
    void handleReadyForOpen() override;
    void handleClose() override;
    void updateContentRect() override { _contentRect = display::Rectangle{}; }

private:
    void addCards(toolkit::Group& row, int level);
    void turnCards();

    std::shared_ptr<data::EventData> _event;
    std::shared_ptr<animation::AnimationContainer> _banner;
    std::vector<std::shared_ptr<ui::Card3D>> _cards;
};

} // namespace game::screens
