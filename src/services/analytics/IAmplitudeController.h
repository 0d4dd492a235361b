#pragma once

#include "corelib/Properties.h"

#include <cstdint>

namespace services {

/// Product analytics.
class IAmplitudeController {
public:
    virtual ~IAmplitudeController() = default;

    virtual void setUserId(const std::string& userId) = 0;
    /// Adds the device's id of install attribution to the given properties.
    virtual void setUserProperties(corelib::Properties& userProperties) = 0;
    virtual void revenue(
        const std::string& productId, double price, int quantity = 1, const corelib::Properties& properties = {}) = 0;
    virtual void event(
        std::string_view category, std::string_view name = {}, const corelib::Properties& properties = {}) = 0;
    virtual void error(std::string_view category, const corelib::Properties& description) = 0;
    virtual void screen(std::string_view name) = 0;
    virtual void time(std::string_view category, std::string_view action, int64_t milliseconds) = 0;
};

} // namespace services
