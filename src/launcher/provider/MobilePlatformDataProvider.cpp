#include "launcher/provider/MobilePlatformDataProvider.h"

#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "launcher/ApplicationUtils.h"

namespace launcher {

using corelib::Logger;

void MobilePlatformDataProvider::initInstance() {
    Logger::logInfo(this, "create");
}

void MobilePlatformDataProvider::init() {
    Logger::logInfo(this, "init");
}

void MobilePlatformDataProvider::getProfiles(const Ids& ids, const SuccessHandler&, const ErrorHandler&) {
    Logger::logInfo(this, "getProfiles() " + corelib::StringUtil::join(ids, ","));
}

void MobilePlatformDataProvider::rateInStore() {
    ApplicationUtils::rateApplicationInStore();
}

} // namespace launcher
