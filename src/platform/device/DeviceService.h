#pragma once

#include "platform/Events.h"
#include "platform/Loop.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// A notice of a device service: its name is the event's type, and most bring a text along.
class ServiceEvent : public Event {
public:
    ServiceEvent(std::string_view type, std::string eventText = {}, std::string eventLevel = {})
        : Event(type), text(std::move(eventText)), level(std::move(eventLevel)) {}

    std::string text;
    std::string level;
};

/// What the phone offers beside the system: store, push, sign-in and the like. Each kind has an interface of its own,
/// found by `current()`: null where the device has no such service.
///
/// Here a stand-in answers as a device would, on a later turn. Tests tell it how, and read what it was asked.
template <class Service>
class DeviceService : public EventDispatcher {
public:
    static Service* current() { return slot().get(); }
    static void install(std::shared_ptr<Service> service) { slot() = std::move(service); }

private:
    static std::shared_ptr<Service>& slot() {
        static std::shared_ptr<Service> service;
        return service;
    }
};

/// How stand-ins remember and answer.
class StandIn {
public:
    enum class Mood { WILLING, REFUSING, SILENT };

    Mood mood = Mood::WILLING;
    /// "purchase gems_100": each call with its arguments, in their order.
    std::vector<std::string> calls;

protected:
    void note(std::string call) { calls.push_back(std::move(call)); }
    /// Raises the notice on a later turn; a refusing service raises the other one, a silent one none.
    void answer(EventDispatcher& service, ServiceEvent willing, ServiceEvent refusing);
    void answer(EventDispatcher& service, ServiceEvent willing);
};

} // namespace platform
