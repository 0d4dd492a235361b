#include "services/analytics/MobileAmplitudeController.h"

#include "platform/device/Services.h"
#include "services/analytics/AppsFlyerProvider.h"

#include <nlohmann/json.hpp>

namespace services {

using corelib::Properties;
using corelib::Value;
using platform::ProductAnalyticsService;

void MobileAmplitudeController::init(const std::string& apiKey) {
    if (auto* service = ProductAnalyticsService::current())
        service->start(apiKey);
}

void MobileAmplitudeController::platformSetUserId(const std::string& userId) {
    if (auto* service = ProductAnalyticsService::current())
        service->setUserId(userId);
}

void MobileAmplitudeController::platformSetUserProperties(Properties& userProperties) {
    // Into the caller's own: who sends the same object with an event afterwards sends the id too.
    if (auto* attribution = AppsFlyerProvider::getInterface())
        userProperties.set("apps_flyer_uid", attribution->deviceId());
    if (auto* service = ProductAnalyticsService::current())
        service->setUserProperties(Value(userProperties).toJson());
}

void MobileAmplitudeController::platformRevenue(
    const std::string& productId, double price, int quantity, const Properties&) {
    constexpr double PRICE_WITH_TAX = 1.18;
    constexpr double SHARE_AFTER_STORE = 0.7;
    if (auto* service = ProductAnalyticsService::current())
        service->sendRevenue(productId, quantity, price);
    if (auto* attribution = AppsFlyerProvider::getInterface())
        attribution->sendEvent("af_purchase",
            Value(Properties{{"af_content_id", productId}, {"af_revenue", price / PRICE_WITH_TAX * SHARE_AFTER_STORE}})
                .toJsonText());
    if (auto* social = platform::SocialService::current())
        social->sendPurchase(price, productId);
}

void MobileAmplitudeController::platformSendEvent(const std::string& title, const Properties& properties) {
    if (auto* service = ProductAnalyticsService::current())
        service->sendEvent(title, Value(properties).toJson());
}

} // namespace services
