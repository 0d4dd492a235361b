#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::screens {

/// How many combats in a row the player has won.
class IndexStreakInfo : public toolkit::ButtonComponent {
protected:
    IndexStreakInfo() = default;
    void createChildren() override;

private:
    void updateStreak();

    std::shared_ptr<ui::GameTextField> _textField;
};

} // namespace game::screens
