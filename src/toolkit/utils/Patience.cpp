#include "toolkit/utils/Patience.h"

#include "services/InternetAccessTester.h"

namespace toolkit {

using display::FrameClock;
using services::InternetAccessTester;

void Patience::start(platform::Callback<void()> ended) {
    _ended = std::move(ended);
    restart();
    _limit = FrameClock::game().delayCall({this, &Patience::end}, MOST_SECONDS);
}

void Patience::restart() {
    stopListening();
    _waiting = FrameClock::game().delayCall({this, &Patience::check}, SECONDS);
}

void Patience::stop() {
    _waiting.stop();
    _limit.stop();
    stopListening();
}

void Patience::stopListening() {
    InternetAccessTester::getInstance().removeEventListener(
        InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &Patience::restart});
}

void Patience::check() {
    auto& tester = InternetAccessTester::getInstance();
    if (tester.isAvailable()) {
        end();
        return;
    }
    tester.addEventListener(InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &Patience::restart});
    tester.testInternetAccess();
}

void Patience::end() {
    stop();
    _ended();
}

} // namespace toolkit
