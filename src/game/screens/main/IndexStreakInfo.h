#pragma once

#include "game/ui/buttons/PlainButton.h"
#include "game/ui/text/GameTextField.h"

namespace game::screens {

/// How many combats in a row the player has won.
class IndexStreakInfo : public ui::PlainButton {
protected:
    IndexStreakInfo() = default;
    void createChildren() override;

private:
    void updateStreak();

    std::shared_ptr<ui::GameTextField> _textField;
};

} // namespace game::screens
