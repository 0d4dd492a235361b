#pragma once

#include "platform/Events.h"
#include "platform/HttpClient.h"
#include "platform/Timer.h"

namespace services {

/// Tells whether the internet can be reached, by fetching a small file from the static server. Once it can't, it asks
/// again every two seconds until it can. Lives as long as the program.
class InternetAccessTester : public platform::EventDispatcher {
public:
    /// After every successful test.
    static constexpr std::string_view EVENT_INTERNET_ACCESS_RESTORED = "internetAccessRestored";
    /// When access that was there is gone.
    static constexpr std::string_view EVENT_INTERNET_ACCESS_LOST = "internetAccessLost";
    static constexpr int REPEAT_DELAY_MS = 2000;

    static InternetAccessTester& getInstance();
    /// Ends what is still running.
    static void destroyInstance();

    /// Joins a test that is running.
    void testInternetAccess();
    /// False also while a test runs.
    bool isAvailable() const { return _isAvailable && !_isTestingNow; }
    /// Told already, and not back yet.
    bool isLost() const { return !_isAvailable; }

protected:
    InternetAccessTester() = default;

private:
    void test();
    void setAvailable(bool isAvailable);

    bool _isAvailable = true;
    bool _isTestingNow = false;
    std::shared_ptr<platform::HttpCall> _call;
    platform::Timer _repeatTimer;
};

} // namespace services
