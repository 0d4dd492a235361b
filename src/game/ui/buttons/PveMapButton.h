#pragma once

#include "game/ui/buttons/StateButton.h"
#include "toolkit/component/SmartImage.h"

namespace game::ui {

/// Leads to the map of the campaign.
class PveMapButton : public StateButton {
protected:
    PveMapButton() : StateButton({"index.pve.button", "index.pve.button_over", "index.pve.button_down"}) {}
    void createChildren() override;
    void handleStateChanged() override { _image->setTexture(stateTexture()); }

private:
    std::shared_ptr<toolkit::SmartImage> _image;
};

} // namespace game::ui
