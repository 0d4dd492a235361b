#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/buttons/StateButton.h"
#include "game/ui/text/GameTextField.h"

namespace game::ui {

class HeaderCounterLayout : public StateButton {
protected:
    HeaderCounterLayout();
    void createChildren() override;

    std::shared_ptr<GameImage> iconImage;
    std::shared_ptr<AutoFitTextField> valueField;
    std::shared_ptr<toolkit::SmartImage> plusImage;
};

} // namespace game::ui
