#pragma once

#include "game/ui/buttons/CloseButton.h"
#include "toolkit/component/FreezableContainer.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// The framed panel in the middle of a window, with a button to close it. It comes as one picture and grows a little.
class AnimatedWindowContainer : public toolkit::FreezableContainer {
public:
    static constexpr std::string_view CLOSE = "close";

    void addWindowContentObject(std::shared_ptr<display::DisplayObject> object) {
        mainGroup->addChild(std::move(object));
    }
    void show();

protected:
    AnimatedWindowContainer() = default;
    void createChildren() override;

    std::shared_ptr<toolkit::SimpleGroup> mainGroup;
    std::shared_ptr<CloseButton> closeButton;
};

} // namespace game::ui
