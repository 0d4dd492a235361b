#include "toolkit/utils/GpuContextUtils.h"

#include "corelib/Logger.h"
#include "display/Display.h"
#include "platform/Guard.h"

#include <vector>

namespace toolkit {

namespace {

std::vector<platform::Callback<void()>>& waiters() {
    static std::vector<platform::Callback<void()>> instance;
    return instance;
}

void runWaiters(platform::Event& event) {
    // The list is taken out first: the context may be lost again while they run, and then they wait anew.
    const auto waiting = std::exchange(waiters(), {});
    if (waiting.empty())
        return;
    corelib::Logger::logInfo(corelib::LogSource::ofClass<GpuContextUtils>(), event.type());
    for (const auto& waiter : waiting)
        platform::Guard::run([&] { waiter(); });
}

} // namespace

bool GpuContextUtils::contextIsLost(platform::Callback<void()> retry) {
    auto* display = display::Display::current();
    if (!display || display->isContextValid())
        return false;
    static const platform::EventHandler handler(&runWaiters);
    display->addEventListener(display::Display::CONTEXT_CREATED, handler);
    waiters().push_back(std::move(retry));
    return true;
}

} // namespace toolkit
