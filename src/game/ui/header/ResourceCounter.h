#pragma once

#include "game/ui/header/HeaderCounter.h"

namespace game::ui {

class ResourceCounter : public HeaderCounter {
public:
    void setAutoUpdate(bool isFollowing) override;
    int resourceId() const override { return _resourceId; }

protected:
    explicit ResourceCounter(int resourceId) : _resourceId(resourceId) {}
    void initInstance() override;
    void handleTriggered() override;

private:
    void update();

    int _resourceId;
};

} // namespace game::ui
