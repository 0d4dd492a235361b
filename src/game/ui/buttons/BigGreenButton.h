#pragma once

#include "game/ui/buttons/BarButton.h"

namespace game::ui {

class BigGreenButton : public BarButton {
protected:
    explicit BigGreenButton(double width = 484) : BarButton("big_green_button", width, 12, 12) {}
};

} // namespace game::ui
