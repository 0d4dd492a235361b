#pragma once

#include "game/ui/Filters.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::ui {

/// The base of buttons whose art has no states: they darken under the finger.
class PlainButton : public toolkit::ButtonComponent {
protected:
    PlainButton() = default;

    void handleDown(display::Point onStage) override {
        ButtonComponent::handleDown(onStage);
        setFilter(FilterConsts::pressed());
    }
    void handleUp() override {
        ButtonComponent::handleUp();
        setFilter(nullptr);
    }
};

} // namespace game::ui
