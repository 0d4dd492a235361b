#pragma once

#include "game/ui/windows/LayoutPopupContainer.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// A window that covers the design's whole size, with a framed panel in its middle. Taps beside the panel are outside.
class BasePopupWindow : public LayoutPopupContainer {
public:
    void addWindowContentObject(std::shared_ptr<display::DisplayObject> object) {
        contentContainer->addChild(std::move(object));
    }

protected:
    BasePopupWindow() = default;
    void initInstance() override;
    void createChildren() override;
    void updateContentRect() override;

    std::shared_ptr<toolkit::SimpleGroup> windowContainer;
    std::shared_ptr<toolkit::SimpleGroup> contentContainer;
};

} // namespace game::ui
