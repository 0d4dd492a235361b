#pragma once

#include "corelib/Properties.h"

namespace services {

/// A stream of raw data for platforms that want one; phones install none.
class IDataPipeController {
public:
    virtual ~IDataPipeController() = default;

    virtual void sendJSON(const corelib::Properties& data) = 0;
    virtual void sendTutorialStep(const std::string& step) = 0;
    virtual void sendCustomEvent(
        const std::string& name, const corelib::Value::List& first = {}, const corelib::Value::List& second = {}) = 0;
    virtual void sendPerformanceEvent(const std::string& name, const std::string& detail = {}) = 0;
    virtual void sendPerformanceResources(const std::string& resources) = 0;
};

} // namespace services
