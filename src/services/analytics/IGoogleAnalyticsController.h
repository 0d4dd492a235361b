#pragma once

#include "corelib/Properties.h"

#include <cstdint>

namespace services {

/// Web analytics.
class IGoogleAnalyticsController {
public:
    virtual ~IGoogleAnalyticsController() = default;

    virtual void view(std::string_view viewName) = 0;
    virtual void error(std::string_view description, bool isFatal = false) = 0;
    virtual void timing(std::string_view category, std::string_view id, int64_t time, std::string_view label = {}) = 0;
    virtual void event(
        std::string_view category, std::string_view action, std::string_view label = {}, int value = 0) = 0;
    virtual void specialDataForNextSend(const corelib::Properties& data) = 0;
    virtual void setData(const corelib::Properties& data) = 0;
};

} // namespace services
