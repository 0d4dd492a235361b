#pragma once

#include "game/animation/AnimationContainer.h"
#include "game/data/EventData.h"
#include "game/ui/cards/Card3D.h"
#include "game/ui/windows/LayoutPopupContainer.h"

namespace proto::main::dictionaryData {
class UserLevel;
}

namespace game::screens {

/// The player has reached a new level: its rewards turn up one after the other. A tap anywhere leads on.
class NewLevelWindow : public ui::LayoutPopupContainer {
    using LevelPtr = std::shared_ptr<const proto::main::dictionaryData::UserLevel>;

public:
    /// Null, and a warning, when the event or the dictionary says too little of the level.
    static std::shared_ptr<NewLevelWindow> createFor(const std::shared_ptr<data::EventData>& event);

protected:
    explicit NewLevelWindow(std::shared_ptr<data::EventData> event, LevelPtr level);
    void createChildren() override;
    void handleReadyForOpen() override;
    void handleClose() override;
    void updateContentRect() override { _contentRect = display::Rectangle{}; }

private:
    void addCards(toolkit::Group& row);
    void turnCards();

    std::shared_ptr<data::EventData> _event;
    LevelPtr _level;
    std::shared_ptr<animation::AnimationContainer> _banner;
    std::vector<std::shared_ptr<ui::Card3D>> _cards;
};

} // namespace game::screens
