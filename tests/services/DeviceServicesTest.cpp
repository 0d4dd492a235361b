#include "corelib/LaunchParams.h"
#include "corelib/StageProvider.h"
#include "platform/Application.h"
#include "platform/LocalStore.h"
#include "platform/device/LocalServices.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/AppsFlyerProvider.h"
#include "services/analytics/GoogleAnalyticsController.h"
#include "services/analytics/MobileAmplitudeController.h"
#include "services/device/AccountManager.h"
#include "services/device/FacebookProvider.h"
#include "services/device/TBLXExtension.h"
#include "services/notifications/NotificationManager.h"
#include "tests/services/ServicesTest.h"

using namespace services;
using corelib::Properties;
using platform::StandIn;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class DeviceServicesTest : public ServicesTest {
protected:
    DeviceServicesTest() {
        platform::installLocalServices();
        const auto controller = std::make_shared<MobileAmplitudeController>();
        Analytics::setControllerForAmplitude(controller);
    }
    ~DeviceServicesTest() override {
        Analytics::setControllerForAmplitude(nullptr);
        platform::PublisherService::install(nullptr);
        platform::PushService::install(nullptr);
        platform::GameSignInService::install(nullptr);
        platform::SocialService::install(nullptr);
        platform::AttributionService::install(nullptr);
        platform::ProductAnalyticsService::install(nullptr);
    }

    template <class Service>
    static StandIn& standIn() {
        return dynamic_cast<StandIn&>(*Service::current());
    }
    /// What was counted so far.
    static std::vector<std::string> counted() {
        return std::exchange(standIn<platform::ProductAnalyticsService>().calls, {});
    }
};

} // namespace

TEST_F(DeviceServicesTest, countsUnderTheRightTitles) {
    Analytics::event("entrance");
    Analytics::event("combat", "over", {{"won", true}, {"turns", 7}});
    Analytics::screen("main");
    Analytics::getControllerForAmplitude()->time("load", "main", 20);
    Analytics::getControllerForAmplitude()->error("server", {{"code", -5}});
    EXPECT_THAT(counted(), ElementsAre("[entrance]", R"([combat] over {"turns":7,"won":true})", "[screen] main",
                               R"([time] load {"action":"main","time":20})", R"([error] server {"code":-5})"));

    Properties player = {{"level", 3}};
    Analytics::getControllerForAmplitude()->setUserProperties(player);
    EXPECT_EQ(player.text("apps_flyer_uid"), "local-device");

    Analytics::getControllerForAmplitude()->revenue("payment_7", 1.18);
    EXPECT_THAT(counted(), Contains("revenue payment_7 x1 1.18"));
    EXPECT_THAT(standIn<platform::AttributionService>().calls,
        Contains(R"(af_purchase {"af_content_id":"payment_7","af_revenue":0.7})"));
    EXPECT_THAT(standIn<platform::SocialService>().calls, Contains("purchase payment_7 1.18"));

    Analytics::setControllerForAmplitude(nullptr);
    Analytics::event("nobody", "listens");
    EXPECT_THAT(counted(), IsEmpty());
}

TEST_F(DeviceServicesTest, tellsEachErrorOnceAndMeasuresFromMarkedMoments) {
    struct Web : GoogleAnalyticsController {
        std::vector<std::string> heard;
        void event(std::string_view, std::string_view, std::string_view label, int) override {
            heard.emplace_back(label);
        }
        void timing(std::string_view category, std::string_view, int64_t time, std::string_view) override {
            heard.push_back(std::string(category) + std::to_string(time));
        }
    };
    const auto web = std::make_shared<Web>();
    Analytics::setControllerForGoogleAnalytics(web);
    for (const char* description : {"", "x", "x", "y", "x"})
        Analytics::error("a", description);
    Analytics::timeFrom("init", "main", "load", "nowhere");
    clock->advance(500);
    Analytics::timeFrom("ready", "main", "init", "main");
    EXPECT_THAT(web->heard, ElementsAre("x", "y", "x", "init0", "ready500"));
    Analytics::setControllerForGoogleAnalytics(nullptr);
}

TEST_F(DeviceServicesTest, learnsWhichAdvertBroughtThePlayer) {
    AppsFlyerProvider::init("sender", "key");
    pass(10);
    EXPECT_EQ(corelib::LaunchParams::getAppParamValue(corelib::LaunchParams::CAMPAIGN), "local");
    EXPECT_THAT(counted(), ElementsAre(R"([AppsFlyer] installConversionDataLoaded {"campaign":"local"})"));
    platform::ServiceEvent organic(platform::AttributionService::SUCCESS_NOTICES[0], R"({"campaign":null})");
    AppsFlyerProvider::getInterface()->dispatchEvent(organic);
    EXPECT_EQ(corelib::LaunchParams::getAppParamValue(corelib::LaunchParams::CAMPAIGN), "local");
    counted();
    platform::ServiceEvent broken(platform::AttributionService::FAILURE_NOTICES[0], "no {json");
    AppsFlyerProvider::getInterface()->dispatchEvent(broken);
    EXPECT_THAT(counted(), ElementsAre(R"([AppsFlyer] installConversionFailure {"data":"no {json"})"));
}

TEST_F(DeviceServicesTest, keepsThePushTokenForLaterStarts) {
    std::string heard;
    const auto start = [&](NotificationManager::Options options = {}) {
        heard.clear();
        const auto manager = platform::create<NotificationManager>();
        for (const auto type :
            {NotificationManagerEvent::TOKEN_RECEIVED_OK, NotificationManagerEvent::TOKEN_RECEIVED_FAIL})
            manager->addEventListener(type, [&](platform::Event& event) { heard += *event.data<std::string>(); });
        manager->initialize("1234567890123", options);
        return manager;
    };
    auto& push = standIn<platform::PushService>();

    push.mood = StandIn::Mood::REFUSING;
    auto manager = start();
    EXPECT_FALSE(manager->pushTokenReceived());
    pass(10);
    EXPECT_EQ(heard, "not supported");
    EXPECT_TRUE(manager->pushTokenReceived());
    manager->dispose();

    push.mood = StandIn::Mood::WILLING;
    manager = start();
    pass(10);
    EXPECT_EQ(heard, "local-push-token");
    manager->dispose();

    platform::LocalStore::getInstance().reload();
    push.calls.clear();
    manager = start();
    EXPECT_EQ(heard, "local-push-token"); // Inside the call, from the storage.
    EXPECT_THAT(push.calls, ElementsAre("listen"));
    manager->dispose();
    manager = start({.forceRegistration = true});
    EXPECT_THAT(push.calls, Contains("register"));
    manager->dispose();
}

TEST_F(DeviceServicesTest, leavesNotificationsBehindInTheBackground) {
    corelib::StageProvider::init(nullptr);
    const auto manager = platform::create<NotificationManager>();
    manager->initialize("1");
    const auto chest = std::make_shared<LocalNotification>(LocalNotification{"Chest", "is open", 60});
    const auto other = std::make_shared<LocalNotification>(LocalNotification{"Chest", "is open", 60});
    manager->scheduleNotificationOnApplicationPause(chest);
    manager->scheduleNotificationOnApplicationPause(other);
    manager->scheduleNotificationOnApplicationPause(
        std::make_shared<LocalNotification>(LocalNotification{"Come", "back", 3600}));
    manager->cancelNotificationOnApplicationPause(other);
    clock->setWallStart(1'000'999 - clock->milliseconds());
    auto& calls = standIn<platform::PushService>().calls;
    for (int i = 0; i < 2; ++i) {
        calls.clear();
        platform::Application::getInstance().setActive(false);
        platform::Application::getInstance().setActive(true);
        EXPECT_THAT(calls, ElementsAre("local 1 at 1060: Chest: is open", "local 2 at 4600: Come: back", "badge 0"));
    }
    platform::ServiceEvent notice(platform::PushService::NOTICES[2], R"({"by":"player"})");
    platform::PushService::current()->dispatchEvent(notice);
    EXPECT_THAT(counted(), ElementsAre(R"([notification] permissionRefusedEvent {"by":"player"})"));
    manager->dispose();
}

TEST_F(DeviceServicesTest, signsInOnceAndAlwaysTellsTheEnd) {
    auto& service = dynamic_cast<platform::LocalGameSignInService&>(*platform::GameSignInService::current());
    int ends = 0;
    const auto manager = platform::create<AccountManager>();
    manager->addEventListener(AccountManager::EVENT_AUTH_COMPLETED, [&] { ++ends; });

    manager->initialize();
    manager->initialize();
    EXPECT_TRUE(manager->isAuthorizationNow());
    pass(10'000);
    EXPECT_EQ(ends, 1) << "without a player";
    EXPECT_EQ(manager->userAccountId(), "");

    // A service that never says a word is asked every three seconds.
    service.mood = StandIn::Mood::SILENT;
    service.calls.clear();
    manager->initialize();
    pass(3 * AccountManager::CHECK_STATUS_DELAY_MS + 100);
    EXPECT_EQ(std::count(service.calls.begin(), service.calls.end(), "sign in"), 3);
    platform::ServiceEvent dialog(platform::GameSignInService::DIALOG_SHOWN);
    service.dispatchEvent(dialog);
    pass(60'000);
    EXPECT_EQ(std::count(service.calls.begin(), service.calls.end(), "sign in"), 3) << "the player is at it";
    EXPECT_EQ(ends, 1);

    service.mood = StandIn::Mood::WILLING;
    service.signedIn = {"g1", "Ann"};
    counted();
    platform::ServiceEvent success(platform::GameSignInService::SUCCEEDED);
    service.dispatchEvent(success);
    service.dispatchEvent(success);
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(manager->userAccountId() + manager->userAccountNick(), "g1Ann");
    EXPECT_THAT(counted(),
        Contains(R"([game services] connected {"apps_flyer_uid":"local-device","playerId":"g1","playerName":"Ann"})"));
    manager->initialize();
    EXPECT_FALSE(manager->isAuthorizationNow());
}

TEST_F(DeviceServicesTest, nothingIsToldToThePublisherBeforeThePlayerAgrees) {
    auto& service = standIn<platform::PublisherService>();
    const auto extension = platform::create<TBLXExtension>();
    std::string answers;
    const auto ask = [&] { extension->checkGDPR("12", 1, [&](bool isAgreed) { answers += isAgreed ? "+" : "-"; }); };
    service.mood = StandIn::Mood::REFUSING;
    ask();
    platform::ServiceEvent other("status", "CRASH", "AGREED");
    platform::PublisherService::current()->dispatchEvent(other);
    EXPECT_EQ(answers, "");
    pass(10);
    EXPECT_EQ(answers, "-");
    service.calls.clear();
    extension->initialize("12", "secret");
    extension->sendPaymentInfo("data", "signature");
    extension->activate();
    EXPECT_EQ(extension->getOpenGlVersion(), "");
    EXPECT_THAT(service.calls, ElementsAre("resumed"));

    service.mood = StandIn::Mood::WILLING;
    ask();
    pass(10);
    EXPECT_EQ(answers, "-+");
    extension->sendPaymentInfo("data", "signature");
    EXPECT_THAT(service.calls, Contains("payment"));
    EXPECT_NE(extension->getOpenGlVersion(), "");
}

TEST_F(DeviceServicesTest, theSocialNetworkAnswersAlsoWhereThereIsNone) {
    const auto login = [](FacebookProvider& provider) {
        return [&provider](std::string& heard) {
            provider.startSession({"email"}, [&](const FacebookProvider::LoginResult& result) {
                heard += result.isSuccess ? "+" : result.isCancelled ? "-" + result.error : "?";
            });
        };
    };
    const auto provider = platform::create<FacebookProvider>();
    std::string heard;
    provider->initialize("1", [&] { heard += "init "; });
    login (*provider)(heard);
    provider->requestUserInfo([&](const std::string& profile) { heard += profile.empty() ? " none" : " profile"; });
    pass(10);
    EXPECT_EQ(heard, "init + profile");

    platform::SocialService::install(nullptr);
    heard.clear();
    provider->initialize("1", [&] { heard += "init "; });
    login (*provider)(heard);
    provider->requestUserInfo([&](const std::string& profile) { heard += profile.empty() ? " none" : " profile"; });
    EXPECT_EQ(heard, "init -not supported on current platform none");
}
