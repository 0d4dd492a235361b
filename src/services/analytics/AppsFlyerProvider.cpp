#include "services/analytics/AppsFlyerProvider.h"

#include "corelib/LaunchParams.h"
#include "corelib/Logger.h"
#include "platform/device/Services.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace services {

using corelib::LaunchParams;
using corelib::Properties;
using corelib::Value;
using platform::AttributionService;

namespace {

void handleNotice(platform::ServiceEvent& notice) {
    const auto& failures = AttributionService::FAILURE_NOTICES;
    const bool isFailure = std::find(std::begin(failures), std::end(failures), notice.type()) != std::end(failures);
    const auto parsed = Value::parseJson(notice.text);
    if (auto* analytics = platform::ProductAnalyticsService::current())
        analytics->sendEvent("[AppsFlyer] " + std::string(notice.type()),
            parsed ? parsed->toJson() : Value(Properties{{"data", notice.text}}).toJson());
    if (isFailure) {
        corelib::Logger::logError(
            corelib::LogSource::ofClass<AppsFlyerProvider>(), std::string(notice.type()) + ": " + notice.text);
        return;
    }
    const auto* data = parsed ? parsed->object() : nullptr;
    if (const auto* campaign = data ? data->find("campaign") : nullptr; campaign && !campaign->isNone())
        LaunchParams::setAppParamValue(LaunchParams::CAMPAIGN, *campaign);
}

} // namespace

AttributionService* AppsFlyerProvider::getInterface() {
    static const platform::EventHandler handler = [](platform::ServiceEvent& notice) { handleNotice(notice); };
    auto* service = AttributionService::current();
    if (service) { // Listening twice is listening once.
        for (const auto type : AttributionService::SUCCESS_NOTICES)
            service->addEventListener(type, handler);
        for (const auto type : AttributionService::FAILURE_NOTICES)
            service->addEventListener(type, handler);
    }
    return service;
}

void AppsFlyerProvider::init(const std::string& googleSenderId, const std::string& appsFlyerKey) {
    if (auto* service = getInterface())
        service->start(appsFlyerKey, googleSenderId, "USD");
}

} // namespace services
