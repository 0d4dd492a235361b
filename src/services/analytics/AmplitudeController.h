#pragma once

#include "services/analytics/IAmplitudeController.h"

namespace services {

/// Gives events their titles and hands everything to the platform's hooks.
class AmplitudeController : public IAmplitudeController {
public:
    void setUserId(const std::string& userId) override { platformSetUserId(userId); }
    void setUserProperties(corelib::Properties& userProperties) override { platformSetUserProperties(userProperties); }
    void revenue(
        const std::string& productId, double price, int quantity, const corelib::Properties& properties) override;
    void event(std::string_view category, std::string_view name, const corelib::Properties& properties) override;
    void error(std::string_view category, const corelib::Properties& description) override;
    void screen(std::string_view name) override;
    void time(std::string_view category, std::string_view action, int64_t milliseconds) override;

protected:
    virtual void platformSetUserId(const std::string&) {}
    virtual void platformSetUserProperties(corelib::Properties&) {}
    virtual void platformRevenue(const std::string&, double /*price*/, int /*quantity*/, const corelib::Properties&) {}
    virtual void platformSendEvent(const std::string& /*title*/, const corelib::Properties&) {}
};

} // namespace services
