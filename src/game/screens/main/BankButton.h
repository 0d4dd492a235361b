#pragma once

#include "game/ui/buttons/ButtonIndicator.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::screens {

/// Leads to the shop.
class BankButton : public toolkit::ButtonComponent {
public:
    ui::ButtonIndicator& indicator() { return *_indicator; }

protected:
    BankButton() = default;
    void createChildren() override;
    void handleTriggered() override;

private:
    std::shared_ptr<ui::ButtonIndicator> _indicator;
};

} // namespace game::screens
