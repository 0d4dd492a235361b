#pragma once

#include "services/analytics/IGoogleAnalyticsController.h"

namespace services {

/// Web analytics counts nothing on a phone. A platform that wants it fills in `platformSend`.
class GoogleAnalyticsController : public IGoogleAnalyticsController {
public:
    void view(std::string_view) override {}
    void error(std::string_view, bool) override {}
    void timing(std::string_view, std::string_view, int64_t, std::string_view) override {}
    void event(std::string_view, std::string_view, std::string_view, int) override {}
    void specialDataForNextSend(const corelib::Properties& data) override { _specialDataForNextSend = data; }
    void setData(const corelib::Properties&) override {}

protected:
    void send(corelib::Properties data);
    virtual void platformSend(const corelib::Properties&) {}

private:
    corelib::Properties _specialDataForNextSend;
};

} // namespace services
