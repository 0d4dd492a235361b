#pragma once

#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/groups/scrollable/BaseScrollableGroup.h"
#include "toolkit/component/groups/scrollable/VScrollbar.h"

namespace toolkit {

/// A list that the player drags up and down: `list->addContentObject(column)`. A scroll bar and arrows beside it may
/// move it too; they stay the caller's.
class VerticalScrollableGroup : public BaseScrollableGroup {
public:
    void setVScrollbar(std::shared_ptr<VScrollbar> scrollbar);
    /// The one that leads nowhere is pale.
    void setArrows(std::shared_ptr<ButtonComponent> up, std::shared_ptr<ButtonComponent> down);

protected:
    VerticalScrollableGroup() : BaseScrollableGroup(ScrollAxis::VERTICAL) {}
    void handleOffsetChanged() override;

private:
    void handleScrollbar(platform::Event& event);
    void scrollUp();
    void scrollDown();

    std::shared_ptr<VScrollbar> _vScrollbar;
    std::shared_ptr<ButtonComponent> _arrowUp;
    std::shared_ptr<ButtonComponent> _arrowDown;
};

} // namespace toolkit
