#pragma once

#include "game/ui/buttons/ButtonIndicator.h"
#include "game/ui/buttons/PlainButton.h"

namespace game::screens {

/// Leads to the shop.
class BankButton : public ui::PlainButton {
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
