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
    LayoutPopupContainer() = default;
    void createChildren() override;
    void handleReadyForOpen() override;
    void handleSizeUpdated() override;
    virtual void updateContentRect();

    std::shared_ptr<toolkit::SimpleGroup> mainGroup;
};

} // namespace game::ui
