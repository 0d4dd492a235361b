#pragma once

#include "game/ui/windows/GamePopupContainer.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// A window that is one group. All of it counts as inside.
class LayoutPopupContainer : public GamePopupContainer {
public:
    void addPopupContentObject(std::shared_ptr<display::DisplayObject> object) {
        mainGroup->addChild(std::move(object));
    }

protected:
    /// Makes the smallest letters large enough for a phone.
    static constexpr double READABLE_SCALE = 1.35;

    LayoutPopupContainer() = default;
    void createChildren() override;
    void handleReadyForOpen() override;
    void handleSizeUpdated() override;
    virtual void updateContentRect();

    std::shared_ptr<toolkit::SimpleGroup> mainGroup;
    double mostScale = 1; ///< It opens so much larger, as far as the stage has room.
};

} // namespace game::ui
