#pragma once

#include "services/analytics/AmplitudeController.h"

namespace services {

/// Product analytics of a phone; purchases are also told to attribution and to the social network.
class MobileAmplitudeController : public AmplitudeController {
public:
    /// Before it is installed.
    void init(const std::string& apiKey);

protected:
    void platformSetUserId(const std::string& userId) override;
    void platformSetUserProperties(corelib::Properties& userProperties) override;
    void platformRevenue(const std::string& productId, double price, int quantity, const corelib::Properties&) override;
    void platformSendEvent(const std::string& title, const corelib::Properties& properties) override;
};

} // namespace services
