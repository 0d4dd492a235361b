#include "toolkit/utils/Patience.h"

#include "services/InternetAccessTester.h"

namespace toolkit {

using services::InternetAccessTester;

void Patience::start(platform::Callback<void()> ended) {
    _ended = std::move(ended);
    restart();
}

void Patience::restart() {
    stop();
    _waiting = display::FrameClock::game().delayCall({this, &Patience::check}, SECONDS);
}

void Patience::stop() {
    _waiting.stop();
    InternetAccessTester::getInstance().removeEventListener(
        InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &Patience::restart});
}

void Patience::check() {
    auto& tester = InternetAccessTester::getInstance();
    if (tester.isAvailable()) {
        _ended();
        return;
    }
    // It is the files' host that says so, which may have trouble of its own while the game's server is well.
    constexpr double LONGEST_BELIEF = 15;
    _waiting = display::FrameClock::game().delayCall({this, &Patience::giveUp}, LONGEST_BELIEF);
    tester.addEventListener(InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &Patience::restart});
    tester.testInternetAccess();
}

void Patience::giveUp() {
    stop();
    _ended();
}

} // namespace toolkit
