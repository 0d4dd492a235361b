#pragma once

#include "platform/device/DeviceService.h"

#include <string>

namespace services {

/// The publisher's services. Before the player has agreed, only the question about it and the notices about the
/// application's life go through. Lives as long as the process.
class TBLXExtension : public platform::EventDispatcher {
public:
    using AgreementCallback = platform::Callback<void(bool isAgreed)>;

    static TBLXExtension& instance();

    /// The answer comes once; it takes as long as the player does.
    void checkGDPR(const std::string& appId, int agreementVersion, AgreementCallback callback);
    void initialize(const std::string& appId, const std::string& appSecret);
    void activate();
    void deactivate();
    /// False before the agreement: nobody was told.
    bool sendPaymentInfo(const std::string& purchase, const std::string& signature);
    /// Empty before the agreement.
    std::string getOpenGlVersion();

protected:
    TBLXExtension() = default;

private:
    void handleStatus(platform::ServiceEvent& status);

    AgreementCallback _gdprCallback;
    bool _gdprAgreed = false;
};

} // namespace services
