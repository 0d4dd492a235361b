#pragma once

#include "game/core/GameManager.h"

namespace game::managers {

/// Tells the services that brought the player how far he has come, each milestone once on a device.
class MilestonesManager : public GameManager {
public:
    static MilestonesManager& getInstance();
    void activate() override;

protected:
    MilestonesManager() = default;
    void handleDeinit() override;

private:
    void handleTriggersChanged();
};

} // namespace game::managers
