#include "services/notifications/NotificationManager.h"

#include "corelib/GameCookie.h"
#include "corelib/Logger.h"
#include "corelib/ObjectUtil.h"
#include "corelib/StageProvider.h"
#include "platform/Loop.h"
#include "platform/device/Services.h"
#include "services/MobilePlatformInfo.h"
#include "services/analytics/Analytics.h"

#include <algorithm>

namespace services {

using corelib::GameCookie;
using corelib::Logger;
using corelib::Properties;
using corelib::StageProvider;
using platform::PushService;

namespace {

constexpr std::string_view LOG_CATEGORY = "notification";
constexpr std::string_view STORAGE_NAME = "pushInfo";
constexpr std::string_view STORAGE_KEY_TOKEN = "deviceToken";

Properties parametersOf(const std::string& text) {
    if (text.empty())
        return {};
    const auto parsed = corelib::Value::parseJson(text);
    return parsed && parsed->object() ? *parsed->object() : Properties{{"data", text}};
}

// Some systems write a token as "<0a1b 2c3d>".
std::string withoutDecoration(std::string token) {
    for (const char bracket : {'<', '>'})
        if (const size_t place = token.find(bracket); place != std::string::npos)
            token.erase(place, 1);
    std::erase(token, ' ');
    return token;
}

} // namespace

std::string LocalNotification::toString() const {
    return "LocalNotification:\ntitle: " + title + "\nmessage: " + message +
           "\ndelay: " + std::to_string(delayInSeconds);
}

NotificationManager& NotificationManager::getInstance() {
    static const auto instance = platform::create<NotificationManager>();
    return *instance;
}

void NotificationManager::initialize(const std::string& googleSenderId, Options options) {
    auto* service = PushService::current();
    if (!service)
        return;
    service->addEventListener(PushService::TOKEN, {this, &NotificationManager::handleToken});
    for (const auto type : PushService::NOTICES)
        service->addEventListener(type, {this, &NotificationManager::handleNotice});
    StageProvider::addCallbackForActivate({this, &NotificationManager::handleResume});
    StageProvider::addCallbackForDeactivate({this, &NotificationManager::handleSleep});

    if (MobilePlatformInfo::isAndroid() && !options.forceRegistration) {
        const std::string stored = GameCookie::getString(STORAGE_KEY_TOKEN, STORAGE_NAME);
        if (!stored.empty()) {
            useToken(stored);
            service->listenForStartingNotice();
            return;
        }
    }
    Logger::logInfo(this, "notifications enabled, registering...");
    service->registerDevice(googleSenderId);
}

void NotificationManager::handleToken(platform::ServiceEvent& answer) {
    if (!answer.level.empty()) {
        _tokenReceived = true;
        Logger::logError(this, "push token error: " + answer.level);
        dispatchEventWith(NotificationManagerEvent::TOKEN_RECEIVED_FAIL, false, answer.level);
        return;
    }
    if (MobilePlatformInfo::isAndroid()) {
        GameCookie::setValue(STORAGE_KEY_TOKEN, answer.text, STORAGE_NAME, GameCookie::Flush::NOW);
        useToken(answer.text);
    } else {
        useToken(withoutDecoration(answer.text));
    }
}

void NotificationManager::useToken(std::string token) {
    _token = std::move(token);
    _tokenReceived = true;
    dispatchEventWith(NotificationManagerEvent::TOKEN_RECEIVED_OK, false, _token);
}

void NotificationManager::handleNotice(platform::ServiceEvent& event) {
    const auto parameters = parametersOf(event.text);
    Logger::logInfo(this,
        std::string(event.type()) + ", parameters: " + corelib::ObjectUtil::objectToString(parameters, "", ": ", ", "));
    Analytics::event(LOG_CATEGORY, event.type(), parameters);
}

void NotificationManager::handleResume() {
    if (auto* service = PushService::current()) {
        Logger::logInfo(this, "clear all app notifications");
        service->setBadge(0);
    }
}

void NotificationManager::handleSleep() {
    auto* service = PushService::current();
    if (!service)
        return;
    const int64_t now = platform::Loop::current().clock().wallMilliseconds() / 1000;
    int number = 0;
    for (const auto& notification : _localNotificationsList) {
        Logger::logInfo(this, "schedule local notification:", *notification);
        service->sendLocal(notification->message, now + notification->delayInSeconds, notification->title, ++number);
    }
}

void NotificationManager::scheduleNotificationOnApplicationPause(
    std::shared_ptr<const LocalNotification> notification) {
    _localNotificationsList.push_back(std::move(notification));
}

void NotificationManager::cancelNotificationOnApplicationPause(
    const std::shared_ptr<const LocalNotification>& notification) {
    auto& list = _localNotificationsList;
    if (const auto found = std::find(list.begin(), list.end(), notification); found != list.end())
        list.erase(found);
}

} // namespace services
