#pragma once

#include "game/screens/main/IndexChestButton.h"

namespace game::screens {

/// The corner that offers one of the player's chests, another one after each tap.
class IndexChestsContainer : public toolkit::SimpleGroup {
protected:
    IndexChestsContainer() = default;
    void initInstance() override;

private:
    void handleInventoryChanged();
    void handleScreenChanged();
    void updateButtons();
    IndexChestButton::ChestPtr getRandomChest();

    IndexChestButton::ChestPtr _lastChest;
    std::shared_ptr<IndexChestButton> _chestButton;
};

} // namespace game::screens
