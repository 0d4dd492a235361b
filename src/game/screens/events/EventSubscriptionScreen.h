#pragma once

#include "game/screens/events/BaseEventScreen.h"

namespace game::screens {

/// A subscription has begun, is about to end or has ended.
class EventSubscriptionScreen : public BaseEventScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_SUBSCRIPTION;

protected:
    EventSubscriptionScreen() = default;
    void addContent(toolkit::SimpleGroup& area) override;
};

} // namespace game::screens
