#pragma once

#include <string>

namespace platform {
class AttributionService;
}

namespace services {

/// Which advert brought the player: what is found out goes to analytics, and the campaign to the registration.
class AppsFlyerProvider {
public:
    /// For named events and the device's id. Null where the device has no such service.
    static platform::AttributionService* getInterface();
    static void init(const std::string& googleSenderId, const std::string& appsFlyerKey);
};

} // namespace services
