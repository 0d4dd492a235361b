#pragma once

#include "game/ui/buttons/StateButton.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// The base of buttons on a bar of a certain width, whose rim lies outside the button's box.
class BarButton : public StateButton {
public:
    void addContentObject(std::shared_ptr<display::DisplayObject> child) { contentGroup->addChild(std::move(child)); }
    /// Without the rim.
    void setContentWidth(double width) { _box->setWidth(width); }

protected:
    BarButton(const std::string& art, double width, double rimAcross, double rimDown)
        : StateButton(art), _width(width), _rimAcross(rimAcross), _rimDown(rimDown) {}
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

    std::shared_ptr<toolkit::SimpleGroup> contentGroup;

private:
    double _width;
    double _rimAcross;
    double _rimDown;
    std::shared_ptr<toolkit::SimpleGroup> _box;
    std::shared_ptr<toolkit::HScale3Bar> _bg;
};

} // namespace game::ui
