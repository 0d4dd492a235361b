#pragma once

#include "platform/device/DeviceService.h"

#include <string>
#include <vector>

namespace services {

struct NotificationManagerEvent {
    /// With the token as text.
    static constexpr std::string_view TOKEN_RECEIVED_OK = "tokenReceivedOk";
    /// With the push service's message.
    static constexpr std::string_view TOKEN_RECEIVED_FAIL = "tokenReceivedFail";
};

/// What the device shows by itself some time after the player left.
struct LocalNotification {
    std::string title;
    std::string message;
    int delayInSeconds = 0;

    /// For the log.
    std::string toString() const;
};

/// Push messages: gets the device's token and keeps it, counts what came, and leaves notifications behind when the
/// application goes to the background. Lives as long as the process.
class NotificationManager : public platform::EventDispatcher {
public:
    static NotificationManager& getInstance();

    /// A token kept from an earlier run is used without asking again, unless registration is forced. It is announced
    /// inside this call: who comes later looks at `pushTokenReceived()` first.
    struct Options {
        bool forceRegistration = false;
    };
    void initialize(const std::string& googleSenderId, Options options);
    void initialize(const std::string& googleSenderId) { initialize(googleSenderId, {}); }

    /// Empty until known.
    const std::string& pushToken() const { return _token; }
    /// An answer has come, good or bad.
    bool pushTokenReceived() const { return _tokenReceived; }

    void scheduleNotificationOnApplicationPause(std::shared_ptr<const LocalNotification> notification);
    void cancelNotificationOnApplicationPause(const std::shared_ptr<const LocalNotification>& notification);

protected:
    NotificationManager() = default;

private:
    void handleToken(platform::ServiceEvent& answer);
    void handleNotice(platform::ServiceEvent& event);
    void handleResume();
    void handleSleep();
    void useToken(std::string token);

    std::string _token;
    bool _tokenReceived = false;
    std::vector<std::shared_ptr<const LocalNotification>> _localNotificationsList;
};

} // namespace services
