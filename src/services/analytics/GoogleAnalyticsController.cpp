#include "services/analytics/GoogleAnalyticsController.h"

#include "corelib/ObjectUtil.h"

namespace services {

void GoogleAnalyticsController::send(corelib::Properties data) {
    corelib::ObjectUtil::appendPropertiesToObject(data, std::exchange(_specialDataForNextSend, {}));
    platformSend(data);
}

} // namespace services
