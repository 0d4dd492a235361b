#pragma once

#include "game/managers/PersonalOptionData.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/text/GameTextField.h"

namespace game::screens {

/// An offer made for the player alone, or a group of them, and the time that is left.
class PersonalOptionButton : public ui::PlainButton {
public:
    int sortOrder() const { return _option.sortOrder(); }

protected:
    /// Of a group the first one.
    explicit PersonalOptionButton(managers::PersonalOptionData option) : _option(std::move(option)) {}
    void createChildren() override;
    void handleTriggered() override;

private:
    void addTimer(toolkit::Group& box);
    void updateTimer();

    managers::PersonalOptionData _option;
    std::shared_ptr<ui::GameTextField> _timerText;
};

} // namespace game::screens
