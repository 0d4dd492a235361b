#pragma once

#include "platform/HttpClient.h"
#include "platform/Timer.h"
#include "platform/device/Services.h"

#include <nlohmann/json.hpp>

#include <map>

namespace platform {

// The stand-ins of this machine. Each notes what it was asked and answers as a device would.

class LocalPublisherService : public PublisherService, public StandIn {
public:
    void askConsent(const std::string& applicationId, int agreementVersion) override;
    void start(const std::string& applicationId, const std::string& secret) override;
    void handleResumed() override { note("resumed"); }
    void handleSuspended() override { note("suspended"); }
    void reportPayment(const std::string&, const std::string&) override { note("payment"); }
    std::string gpuVersion() override { return "3.2"; }
};

/// Sells whatever it is asked for. What was paid is listed again until it is consumed, also after a restart.
class LocalStoreService : public StoreService, public StandIn {
public:
    void start(const std::string& publicKey, bool isDebugger) override;
    void requestProducts(const std::vector<std::string>& ids) override;
    void purchase(const std::string& productId) override;
    void consume(const std::string& productId, const std::string& receipt) override;

protected:
    struct Product {
        std::string title;
        double dollars;
    };
    virtual Product describe(const std::string& productId) const { return {"Product " + productId, 0.99}; }
    /// Asks the player, and then calls one of the two below. Who is not asked agrees.
    virtual void ask(const std::string& productId, const Product& product);
    void sell(const std::string& productId);
    void refuse(const std::string& reason);

private:
    static nlohmann::json openPurchases();
    static void remember(const nlohmann::json& openPurchases);
};

class LocalPushService : public PushService, public StandIn {
public:
    void registerDevice(const std::string& senderId) override;
    void listenForStartingNotice() override { note("listen"); }
    void setBadge(int number) override { note("badge " + std::to_string(number)); }
    void sendLocal(const std::string& message, int64_t fireSecond, const std::string& title, int number) override;
};

class LocalGameSignInService : public GameSignInService, public StandIn {
public:
    /// Nobody, unless a test says otherwise: then the login goes by the device.
    Player signedIn;

    /// Ends in one of the two notices by itself, as a device's silent sign-in does.
    void start(bool isLogging) override;
    void signIn() override;
    bool isSignedIn() override { return !signedIn.id.empty() && mood == Mood::WILLING; }
    Player player() override { return signedIn; }

private:
    void tellWhoPlays();
};

class LocalSocialService : public SocialService, public StandIn {
public:
    void start(const std::string& applicationId) override;
    void login(const std::vector<std::string>& permissions) override;
    void requestProfile(const std::string& fields) override;
    void logout() override { note("logout"); }
    void sendPurchase(double price, const std::string& productId) override;
    void sendTutorialCompleted() override { note("tutorial completed"); }
};

class LocalAttributionService : public AttributionService, public StandIn {
public:
    void start(const std::string& key, const std::string& uninstallSenderId, const std::string& currency) override;
    void reportLaunch() override { note("launch"); }
    void sendEvent(const std::string& name, const std::string& json) override { note(name + " " + json); }
    std::string deviceId() override { return "local-device"; }
};

/// Its video is three seconds of nothing. Then it tells the web host of the application descriptor who has watched it.
class LocalRewardedVideoService : public RewardedVideoService, public StandIn {
public:
    static constexpr int VIDEO_MILLISECONDS = 3000;
    static constexpr const char* REPORT = "/adverts/watched";

    bool isClosedEarly = false; ///< The player has no patience: no reward.

    void setUserId(const std::string& id) override;
    void start(const std::string& applicationKey) override;
    void handleResumed() override { note("resumed"); }
    void handleSuspended() override { note("suspended"); }
    bool isAvailable() override { return mood != Mood::SILENT; }
    void show(const std::string& place) override;

private:
    void finish(const std::string& place);

    std::string _userId;
    Timer _video;
    std::shared_ptr<HttpCall> _report;
};

class LocalProductAnalyticsService : public ProductAnalyticsService, public StandIn {
public:
    void start(const std::string&) override { note("start"); }
    void setUserId(const std::string& id) override { note("user " + id); }
    void setUserProperties(const nlohmann::json& properties) override { note("properties " + properties.dump()); }
    void sendEvent(const std::string& title, const nlohmann::json& properties) override;
    void sendRevenue(const std::string& productId, int quantity, double price) override;
};

/// All of them, ready for the client to find.
void installLocalServices();

} // namespace platform
