#pragma once

#include "corelib/ServerTime.h"

namespace game::data {

struct ActiveSubscriptionData {
    int itemId;
    corelib::CountdownData expirationTimer;
};

} // namespace game::data
