#include "services/device/TBLXExtension.h"

#include "corelib/Logger.h"
#include "platform/device/Services.h"

namespace services {

using platform::PublisherService;

TBLXExtension& TBLXExtension::instance() {
    static const auto instance = platform::create<TBLXExtension>();
    return *instance;
}

void TBLXExtension::checkGDPR(const std::string& appId, int agreementVersion, AgreementCallback callback) {
    _gdprCallback = std::move(callback);
    if (auto* service = PublisherService::current()) {
        service->addEventListener(PublisherService::STATUS, {this, &TBLXExtension::handleStatus});
        service->askConsent(appId, agreementVersion);
    }
}

void TBLXExtension::handleStatus(platform::ServiceEvent& status) {
    if (status.text != "GDPR")
        return;
    status.currentTarget()->removeEventListener(PublisherService::STATUS, {this, &TBLXExtension::handleStatus});
    _gdprAgreed = status.level == "AGREED";
    std::exchange(_gdprCallback, {})(_gdprAgreed);
}

void TBLXExtension::initialize(const std::string& appId, const std::string& appSecret) {
    auto* service = PublisherService::current();
    if (service && _gdprAgreed)
        service->start(appId, appSecret);
}

void TBLXExtension::activate() {
    if (auto* service = PublisherService::current())
        service->handleResumed();
}

void TBLXExtension::deactivate() {
    if (auto* service = PublisherService::current())
        service->handleSuspended();
}

bool TBLXExtension::sendPaymentInfo(const std::string& purchase, const std::string& signature) {
    auto* service = PublisherService::current();
    if (!service || !_gdprAgreed)
        return false;
    service->reportPayment(purchase, signature);
    return true;
}

std::string TBLXExtension::getOpenGlVersion() {
    auto* service = PublisherService::current();
    return service && _gdprAgreed ? service->gpuVersion() : "";
}

} // namespace services
