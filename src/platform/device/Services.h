#pragma once

#include "platform/device/DeviceService.h"

#include <nlohmann/json_fwd.hpp>

namespace platform {

/// The publisher's services: the player's consent comes first, everything else after it.
class PublisherService : public DeviceService<PublisherService> {
public:
    /// The text is the status' code ("GDPR"), the level its value ("AGREED").
    static constexpr std::string_view STATUS = "status";

    virtual void askConsent(const std::string& applicationId, int agreementVersion) = 0;
    virtual void start(const std::string& applicationId, const std::string& secret) = 0;
    virtual void handleResumed() = 0;
    virtual void handleSuspended() = 0;
    virtual void reportPayment(const std::string& signedData, const std::string& signature) = 0;
    virtual std::string gpuVersion() = 0;
};

/// The device's store. Its notices bring JSON, or the reason of a failure.
class StoreService : public DeviceService<StoreService> {
public:
    static constexpr std::string_view INITIALIZED = "initialized";
    static constexpr std::string_view INITIALIZATION_FAILED = "initializationFailed";
    static constexpr std::string_view PURCHASES_ENABLED = "purchasesEnabled";
    static constexpr std::string_view PURCHASES_DISABLED = "purchasesDisabled";
    static constexpr std::string_view PRODUCTS_RECEIVED = "productsReceived";
    static constexpr std::string_view PRODUCTS_FAILED = "productsFailed";
    static constexpr std::string_view PURCHASE_SUCCEEDED = "purchaseSucceeded";
    static constexpr std::string_view PURCHASE_FAILED = "purchaseFailed";
    static constexpr std::string_view CONSUME_SUCCEEDED = "consumeSucceeded";
    static constexpr std::string_view CONSUME_FAILED = "consumeFailed";
    static constexpr std::string_view RESTORE_SUCCEEDED = "restoreSucceeded";
    static constexpr std::string_view RESTORE_FAILED = "restoreFailed";

    virtual void start(const std::string& publicKey, bool isDebugger) = 0;
    virtual void requestProducts(const std::vector<std::string>& ids) = 0;
    virtual void purchase(const std::string& productId) = 0;
    virtual void consume(const std::string& productId, const std::string& receipt) = 0;
};

/// Messages that reach the player while the client sleeps.
class PushService : public DeviceService<PushService> {
public:
    /// The text is the token; the level tells an error in its place.
    static constexpr std::string_view TOKEN = "permissiongivenwithtokenevent";
    /// All others are reported as they come, under these very names.
    static constexpr std::string_view NOTICES[] = {"NotificationReceivedWhenInForegroundEvent",
        "BroughtToForegroundFromNotificationEvent", "permissionRefusedEvent", "comingFromNotificationEvent",
        "startingFromNotificationEvent", "StartedInBackgroundFromNotificationEvent", "notificationSettingsEnabled",
        "notificationSettingsDisabled"};

    virtual void registerDevice(const std::string& senderId) = 0;
    virtual void listenForStartingNotice() = 0;
    virtual void setBadge(int number) = 0;
    virtual void sendLocal(const std::string& message, int64_t fireSecond, const std::string& title, int number) = 0;
};

/// The players' accounts of the store.
class GameSignInService : public DeviceService<GameSignInService> {
public:
    static constexpr std::string_view SUCCEEDED = "signInSucceeded";
    static constexpr std::string_view FAILED = "signInFailed";
    static constexpr std::string_view DIALOG_SHOWN = "signInDialog";

    struct Player {
        std::string id;
        std::string name;
    };

    virtual void start(bool isLogging) = 0;
    virtual void signIn() = 0;
    virtual bool isSignedIn() = 0;
    virtual Player player() = 0;
};

class SocialService : public DeviceService<SocialService> {
public:
    static constexpr std::string_view INITIALIZED = "initialized";
    /// The text is an error, the level "cancelled" or "succeeded".
    static constexpr std::string_view LOGIN_RESULT = "loginResult";
    /// The text is the answer, JSON.
    static constexpr std::string_view PROFILE_RECEIVED = "profileReceived";

    virtual void start(const std::string& applicationId) = 0;
    virtual void login(const std::vector<std::string>& permissions) = 0;
    virtual void requestProfile(const std::string& fields) = 0;
    virtual void logout() = 0;
    virtual void sendPurchase(double price, const std::string& productId) = 0;
    virtual void sendTutorialCompleted() = 0;
};

/// Tells which advert brought the player.
class AttributionService : public DeviceService<AttributionService> {
public:
    static constexpr std::string_view SUCCESS_NOTICES[] = {
        "installConversionDataLoaded", "appOpenAttribution", "validateInApp"};
    static constexpr std::string_view FAILURE_NOTICES[] = {
        "installConversionFailure", "attributionFailure", "validateInAppFailure"};

    virtual void start(const std::string& key, const std::string& uninstallSenderId, const std::string& currency) = 0;
    virtual void reportLaunch() = 0;
    virtual void sendEvent(const std::string& name, const std::string& json) = 0;
    virtual std::string deviceId() = 0;
};

/// Adverts that a player watches for a reward. Who watched what the network's own server tells the game's.
class RewardedVideoService : public DeviceService<RewardedVideoService> {
public:
    static constexpr std::string_view OPENED = "rewardedVideoOpened";
    static constexpr std::string_view STARTED = "rewardedVideoStarted";
    static constexpr std::string_view ENDED = "rewardedVideoEnded";
    static constexpr std::string_view REWARDED = "rewardedVideoRewarded"; ///< The text is the place.
    static constexpr std::string_view CLOSED = "rewardedVideoClosed";
    static constexpr std::string_view CLICKED = "rewardedVideoClicked";
    static constexpr std::string_view SHOW_FAILED = "rewardedVideoShowFailed";
    static constexpr std::string_view AVAILABILITY_CHANGED = "rewardedVideoAvailabilityChanged";

    /// Before the start, and again when somebody else plays.
    virtual void setUserId(const std::string& id) = 0;
    /// Looks after the network's state by itself.
    virtual void start(const std::string& applicationKey) = 0;
    virtual void handleResumed() = 0;
    virtual void handleSuspended() = 0;
    virtual bool isAvailable() = 0;
    /// Plays over the game.
    virtual void show(const std::string& place) = 0;
};

class ProductAnalyticsService : public DeviceService<ProductAnalyticsService> {
public:
    virtual void start(const std::string& key) = 0;
    virtual void setUserId(const std::string& id) = 0;
    virtual void setUserProperties(const nlohmann::json& properties) = 0;
    virtual void sendEvent(const std::string& title, const nlohmann::json& properties) = 0;
    virtual void sendRevenue(const std::string& productId, int quantity, double price) = 0;
};

} // namespace platform
