#pragma once

#include "game/screens/user/runes/RuneActions.h"
#include "game/ui/GameImage.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

/// An action to choose, with a dot that lights up.
class RuneActionView : public toolkit::ButtonComponent {
public:
    RuneAction action() const { return _action; }
    void setSelected(bool isSelected);

protected:
    explicit RuneActionView(RuneAction action) : _action(action) {}
    void createChildren() override;
    void initInstance() override;

private:
    RuneAction _action;
    std::shared_ptr<toolkit::ScaleImage> _bg;
    std::shared_ptr<ui::GameImage> _activeDot;
};

} // namespace game::screens
