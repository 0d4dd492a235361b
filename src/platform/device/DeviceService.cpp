/*
 * Chooses a notice by the mood at the time of the call and posts it to the current loop, which
 * raises it only if the service is still alive then.
 */
#include "platform/device/DeviceService.h"

namespace platform {

void StandIn::answer(EventDispatcher& service, ServiceEvent willing, ServiceEvent refusing) {
    if (mood == Mood::SILENT)
        return;
    auto event = std::make_shared<ServiceEvent>(mood == Mood::REFUSING ? std::move(refusing) : std::move(willing));
    Loop::current().post([holder = std::weak_ptr(service.shared_from_this()), event] {
        if (const auto alive = holder.lock())
            static_cast<EventDispatcher&>(*alive).dispatchEvent(*event);
    });
}

void StandIn::answer(EventDispatcher& service, ServiceEvent willing) {
    if (mood == Mood::WILLING)
        answer(service, willing, willing);
}

} // namespace platform
