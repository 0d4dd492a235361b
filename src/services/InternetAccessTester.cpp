#include "services/InternetAccessTester.h"

#include "corelib/Logger.h"
#include "corelib/URLUtil.h"
#include "services/Configuration.h"

namespace services {

namespace {

std::shared_ptr<InternetAccessTester>& slot() {
    static std::shared_ptr<InternetAccessTester> instance;
    return instance;
}

} // namespace

InternetAccessTester& InternetAccessTester::getInstance() {
    if (!slot())
        slot() = platform::create<InternetAccessTester>();
    return *slot();
}

void InternetAccessTester::destroyInstance() {
    if (const auto instance = std::exchange(slot(), nullptr))
        instance->dispose();
}

void InternetAccessTester::testInternetAccess() {
    if (!_isTestingNow)
        test();
}

void InternetAccessTester::test() {
    constexpr int GOOD_STATUS = 200;
    // The first question may still go out over a network that is just going; later ones have the usual time, since a
    // slow line may need it.
    constexpr int FIRST_PATIENCE_MS = 10'000;
    _isTestingNow = true;
    _repeatTimer.stop();
    const auto& configuration = Configuration::getInstance();
    const std::string url = configuration.staticPath() + "/" + configuration.internetTestUrl();
    _call = platform::HttpClient::send({.url = corelib::URLUtil::addNoChache(url),
                                           .idleTimeoutMilliseconds = _isAvailable ? FIRST_PATIENCE_MS : 0,
                                           .mustBeFresh = true,
                                           .needsNewConnection = true},
        {
            .completed = {this, [this] { setAvailable(false); }},
            .failed = {this, [this] { setAvailable(false); }},
            .status = whileAlive([this](int status) {
                if (status == GOOD_STATUS)
                    setAvailable(true);
            }),
        });
}

void InternetAccessTester::setAvailable(bool isAvailable) {
    const auto call = std::exchange(_call, nullptr); // One end for each test, whatever else the call has to say.
    const bool wasAvailable = std::exchange(_isAvailable, isAvailable);
    _isTestingNow = false;
    if (isAvailable) {
        corelib::Logger::logInfo(this, "Internet access restored");
        dispatchEventWith(EVENT_INTERNET_ACCESS_RESTORED);
        return;
    }
    _repeatTimer.start(REPEAT_DELAY_MS, {this, &InternetAccessTester::test});
    if (wasAvailable) {
        corelib::Logger::logInfo(this, "Internet access lost");
        dispatchEventWith(EVENT_INTERNET_ACCESS_LOST);
    }
}

} // namespace services
