#include "toolkit/debug/TouchDebugger.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "display/Display.h"

namespace toolkit {

using corelib::Logger;
using display::DisplayObject;
using display::TouchEvent;

namespace {

std::string nameOf(const DisplayObject* object) {
    return object ? std::string(object->className()) : "null";
}

std::string describe(const display::Touch& touch) {
    constexpr std::array PHASES{"began", "moved", "ended", "interrupted", "hover"};
    std::ostringstream text;
    text << PHASES[size_t(touch.phase)] << " at " << touch.position.x << " " << touch.position.y;
    return text.str() + (touch.isCancelled ? " cancelled" : "");
}

void logTouch(const TouchEvent& event) {
    const auto target = event.touch().target();
    Logger::logDebug(corelib::LogSource::ofClass<TouchDebugger>(), "target:" + nameOf(target.get()),
        "parent:" + nameOf(target ? target->parent() : nullptr), "touches:" + describe(event.touch()));
}

void setTracing(bool isOn) {
    static const platform::EventHandler handler([](TouchEvent& event) { logTouch(event); });
    auto* display = display::Display::current();
    if (!display)
        return;
    display->stage().removeEventListener(TouchEvent::TOUCH, handler);
    if (isOn)
        display->stage().addEventListener(TouchEvent::TOUCH, handler);
}

} // namespace

void TouchDebugger::init() {
    if (Logger::isDebugger())
        corelib::DebugCommand::registerBooleanCallback("touch", {&setTracing});
}

} // namespace toolkit
