#pragma once

#include "game/managers/BillingManager.h"
#include "game/ui/windows/FramedWindow.h"

namespace game::ui {

/// Sells a resource that the player has too little of.
class BuyResourceWindow : public FramedWindow {
public:
    /// Opens as soon as it is known which offer has it; not at all when none has.
    static void openFor(int resourceId, int amount = 0);

protected:
    using OptionPtr = managers::BillingManager::PaymentOptionPtr;

    explicit BuyResourceWindow(OptionPtr option) : _option(std::move(option)) {}
    void createChildren() override;
    void initInstance() override;

private:
    OptionPtr _option;
};

} // namespace game::ui
