#include "game/managers/UserProperties.h"

#include "corelib/ObjectUtil.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/IAmplitudeController.h"

#include <vector>

namespace game::managers {

namespace {

std::vector<platform::Callback<corelib::Properties()>>& parts() {
    static std::vector<platform::Callback<corelib::Properties()>> parts;
    return parts;
}

} // namespace

void UserProperties::addPart(platform::Callback<corelib::Properties()> part) {
    parts().push_back(std::move(part));
}

corelib::Properties UserProperties::all() {
    corelib::Properties all;
    for (const auto& part : parts())
        corelib::ObjectUtil::appendPropertiesToObject(all, part());
    return all;
}

void UserProperties::send(corelib::Properties properties) {
    if (const auto& analytics = services::Analytics::getControllerForAmplitude())
        analytics->setUserProperties(properties);
}

corelib::Properties UserProperties::sendEvent(
    std::string_view category, std::string_view name, const corelib::Properties& more) {
    corelib::Properties properties = all();
    corelib::ObjectUtil::appendPropertiesToObject(properties, more);
    services::Analytics::event(category, name, properties);
    return properties;
}

} // namespace game::managers
