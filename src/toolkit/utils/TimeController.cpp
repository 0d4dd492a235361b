#include "toolkit/utils/TimeController.h"

#include "corelib/Logger.h"
#include "corelib/StageProvider.h"
#include "display/FrameClock.h"
#include "platform/Guard.h"

#include <algorithm>
#include <string>
#include <vector>

namespace toolkit {

namespace {

struct Countdown {
    SecondsHandler handler;
    corelib::CountdownData data;
};

struct State {
    std::vector<SecondsHandler> handlers;
    std::vector<Countdown> countdowns;
    display::Scheduled ticking;
};

State& state() {
    static State instance;
    return instance;
}

void updateTicking();

void tick() {
    // One that is removed before its turn is not called, one that is added waits for the next tick.
    for (const auto& handler : std::vector(state().handlers)) {
        const auto& handlers = state().handlers;
        if (std::find(handlers.begin(), handlers.end(), handler) != handlers.end())
            platform::Guard::run([&] { handler(); });
    }
    TimeController::checkCompletedCountdown(false);
    updateTicking(); // Views go without saying goodbye.
}

/// The first picture that a player sees when he is back tells the right time.
void tickOnReturn() {
    static const corelib::StageProvider::ActivationCallback tickWithNextFrame = [] {
        if (state().ticking.isRunning())
            display::FrameClock::game().delayCall(platform::Callback<void()>(&tick));
    };
    corelib::StageProvider::addCallbackForActivate(tickWithNextFrame);
}

void updateTicking() {
    std::erase_if(state().handlers, [](const auto& known) { return !known.isAlive(); });
    std::erase_if(state().countdowns, [](const auto& known) { return !known.handler.isAlive(); });
    const bool isNeeded = !state().handlers.empty() || !state().countdowns.empty();
    if (isNeeded && !state().ticking.isRunning()) {
        state().ticking = display::FrameClock::game().repeatCall(platform::Callback<void()>(&tick), 1);
        tickOnReturn();
    } else if (!isNeeded)
        state().ticking.stop();
}

} // namespace

void TimeController::addSecondsHandler(SecondsHandler handler) {
    auto& handlers = state().handlers;
    if (handler && std::find(handlers.begin(), handlers.end(), handler) == handlers.end())
        handlers.push_back(std::move(handler));
    updateTicking();
}

void TimeController::removeSecondsHandler(const SecondsHandler& handler) {
    std::erase(state().handlers, handler);
    updateTicking();
}

void TimeController::registerCountdownCompleteHandler(SecondsHandler handler, const corelib::CountdownData& countdown) {
    if (!handler)
        return;
    auto& countdowns = state().countdowns;
    const auto known =
        std::find_if(countdowns.begin(), countdowns.end(), [&](const auto& c) { return c.handler == handler; });
    if (known == countdowns.end())
        countdowns.push_back({std::move(handler), countdown});
    else if (known->data.countdown() > countdown.countdown())
        known->data = countdown;
    updateTicking();
}

void TimeController::registerQuestion(SecondsHandler ask, const corelib::CountdownData& countdown) {
    constexpr int PAUSE = 10;
    registerCountdownCompleteHandler(
        std::move(ask), countdown.countdown() > 0 ? countdown : corelib::CountdownData(PAUSE));
}

void TimeController::unregisterCountdownCompleteHandler(const SecondsHandler& handler) {
    std::erase_if(state().countdowns, [&](const auto& countdown) { return countdown.handler == handler; });
    updateTicking();
}

void TimeController::replaceCountdown(const SecondsHandler& handler, int seconds) {
    unregisterCountdownCompleteHandler(handler);
    if (seconds > 0)
        registerCountdownCompleteHandler(handler, corelib::CountdownData(seconds));
}

void TimeController::checkCompletedCountdown(bool addToLog) {
    std::vector<SecondsHandler> completed;
    std::string left;
    for (const auto& countdown : state().countdowns) {
        const int seconds = countdown.data.countdown();
        if (seconds <= 0)
            completed.push_back(countdown.handler);
        else
            left += (left.empty() ? "" : ",") + std::to_string(seconds);
    }
    if (addToLog && !left.empty())
        corelib::Logger::logInfo(
            corelib::LogSource::ofClass<TimeController>(), "checkCompletedCountdown() leftTimers: [" + left + "]");
    for (const auto& handler : completed) {
        unregisterCountdownCompleteHandler(handler); // It may register itself anew.
        platform::Guard::run([&] { handler(); });
    }
}

void TimeController::stopAndClear() {
    state().handlers.clear();
    state().countdowns.clear();
    updateTicking();
}

} // namespace toolkit
