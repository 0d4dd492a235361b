#pragma once

#include "game/screens/events/BaseEventScreen.h"

namespace game::screens {

/// Something about a payment: what was paid for is shown as it stood where it was sold.
class EventRefundDisputeScreen : public BaseEventScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_REFUND_DISPUTE;

protected:
    EventRefundDisputeScreen() = default;
    void addContent(toolkit::SimpleGroup& area) override;
};

} // namespace game::screens
