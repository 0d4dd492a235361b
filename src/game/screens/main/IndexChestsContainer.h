#pragma once

#include "game/screens/main/IndexChestButton.h"
#include "game/ui/buttons/VideoAdButton.h"

namespace game::screens {

/// The corner that offers one of the player's chests, another one after each tap. Who has none may watch a video.
class IndexChestsContainer : public toolkit::SimpleGroup {
protected:
    IndexChestsContainer() = default;
    void initInstance() override;

private:
    void handleInventoryChanged();
    void handleScreenChanged();
    void updateButtons();
    void offerVideo();
    IndexChestButton::ChestPtr getRandomChest();

    IndexChestButton::ChestPtr _lastChest;
    std::shared_ptr<IndexChestButton> _chestButton;
    std::shared_ptr<ui::VideoAdButton> _videoButton;
};

} // namespace game::screens
