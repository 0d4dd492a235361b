#pragma once

#include "game/ui/header/HeaderCounter.h"

namespace game::ui {

class ResourceCounter : public HeaderCounter {
public:
    int resourceId() const override { return _resourceId; }

protected:
    explicit ResourceCounter(int resourceId) : _resourceId(resourceId) {}
    void initInstance() override;
    void handleTriggered() override;

private:
    void update() override;

    int _resourceId;
};

} // namespace game::ui
