#include "platform/device/LocalServices.h"

#include "platform/Application.h"
#include "platform/formats/NumberText.h"

namespace platform {

void LocalPublisherService::askConsent(const std::string&, int agreementVersion) {
    note("consent " + std::to_string(agreementVersion));
    answer(*this, ServiceEvent(STATUS, "GDPR", "AGREED"), ServiceEvent(STATUS, "GDPR", "DECLINED"));
}

void LocalPublisherService::start(const std::string&, const std::string&) {
    note("start");
}

void LocalStoreService::start(const std::string&, bool) {
    note("start");
    answer(*this, ServiceEvent(INITIALIZED), ServiceEvent(INITIALIZATION_FAILED, "no store"));
}

void LocalStoreService::requestProducts(const std::vector<std::string>& ids) {
    note("products " + std::to_string(ids.size()));
    nlohmann::json details = nlohmann::json::object();
    double price = 0.99;
    for (const auto& id : ids) {
        details[id] = {{"title", "Product " + id},
                       {"description", ""},
                       {"price_amount_micros", price * 1'000'000},
                       {"price_currency_code", "USD"}};
        price += 1;
    }
    nlohmann::json purchases = nlohmann::json::array();
    for (const auto& [id, purchase] : _openPurchases)
        purchases.push_back(purchase);
    answer(*this,
           ServiceEvent(PRODUCTS_RECEIVED, nlohmann::json{{"details", details}, {"purchases", purchases}}.dump()),
           ServiceEvent(PRODUCTS_FAILED, "the store does not answer"));
}

void LocalStoreService::purchase(const std::string& productId) {
    note("purchase " + productId);
    const std::string data = "receipt-" + std::to_string(++_lastReceipt);
    const nlohmann::json purchase{{"productId", productId},
                                  {"receipt", {{"signedData", data}, {"signature", "local"}}}};
    if (mood == Mood::WILLING)
        _openPurchases[productId] = purchase;
    answer(*this, ServiceEvent(PURCHASE_SUCCEEDED, purchase.dump()), ServiceEvent(PURCHASE_FAILED, "cancelled"));
}

void LocalStoreService::consume(const std::string& productId, const std::string&) {
    note("consume " + productId);
    if (mood == Mood::WILLING)
        _openPurchases.erase(productId);
    answer(*this, ServiceEvent(CONSUME_SUCCEEDED, productId), ServiceEvent(CONSUME_FAILED, productId));
}

void LocalPushService::registerDevice(const std::string&) {
    note("register");
    answer(*this, ServiceEvent(TOKEN, "local-push-token"), ServiceEvent(TOKEN, "", "not supported"));
}

void LocalPushService::sendLocal(const std::string& message, int64_t fireSecond, const std::string& title, int number) {
    note("local " + std::to_string(number) + " at " + std::to_string(fireSecond) + ": " + title + ": " + message);
}

void LocalGameSignInService::start(bool) {
    note("start");
    tellWhoPlays();
}

void LocalGameSignInService::signIn() {
    note("sign in");
    tellWhoPlays();
}

void LocalGameSignInService::tellWhoPlays() {
    answer(*this, isSignedIn() ? ServiceEvent(SUCCEEDED) : ServiceEvent(FAILED, "nobody"),
           ServiceEvent(FAILED, "refused"));
}

void LocalSocialService::start(const std::string&) {
    note("start");
    answer(*this, ServiceEvent(INITIALIZED));
}

void LocalSocialService::login(const std::vector<std::string>& permissions) {
    note("login " + std::to_string(permissions.size()));
    answer(*this, ServiceEvent(LOGIN_RESULT, "", "succeeded"), ServiceEvent(LOGIN_RESULT, "", "cancelled"));
}

void LocalSocialService::requestProfile(const std::string& fields) {
    note("profile " + fields);
    answer(*this, ServiceEvent(PROFILE_RECEIVED, R"({"id":"1","name":"Local player"})"));
}

void LocalSocialService::sendPurchase(double price, const std::string& productId) {
    note("purchase " + productId + " " + shortestText(price));
}

void LocalAttributionService::start(const std::string&, const std::string&, const std::string& currency) {
    note("start " + currency);
    answer(*this, ServiceEvent(SUCCESS_NOTICES[0], R"({"campaign":"local"})"),
           ServiceEvent(FAILURE_NOTICES[0], "refused"));
}

void LocalRewardedVideoService::setUserId(const std::string& id) {
    note("user " + id);
    _userId = id;
}

void LocalRewardedVideoService::start(const std::string&) {
    note("start");
    answer(*this, ServiceEvent(AVAILABILITY_CHANGED, "true"), ServiceEvent(AVAILABILITY_CHANGED, "false"));
}

void LocalRewardedVideoService::show(const std::string& place) {
    note("show " + place);
    answer(*this, ServiceEvent(STARTED, place), ServiceEvent(SHOW_FAILED, "no video"));
    if (mood == Mood::WILLING)
        _video.start(VIDEO_MILLISECONDS, {this, [this, place] { finish(place); }});
}

void LocalRewardedVideoService::finish(const std::string& place) {
    if (!isClosedEarly) {
        const auto& host = Application::getInstance().descriptor("webHost");
        _report = HttpClient::send(
            {.url = host + REPORT, .fields = {{"user", _userId}, {"place", place}}, .isPost = true}, {});
        answer(*this, ServiceEvent(REWARDED, place));
    }
    answer(*this, ServiceEvent(CLOSED, place));
}

void LocalProductAnalyticsService::sendEvent(const std::string& title, const nlohmann::json& properties) {
    note(title + (properties.empty() ? "" : " " + properties.dump()));
}

void LocalProductAnalyticsService::sendRevenue(const std::string& productId, int quantity, double price) {
    note("revenue " + productId + " x" + std::to_string(quantity) + " " + shortestText(price));
}

void installLocalServices() {
    PublisherService::install(create<LocalPublisherService>());
    StoreService::install(create<LocalStoreService>());
    PushService::install(create<LocalPushService>());
    GameSignInService::install(create<LocalGameSignInService>());
    SocialService::install(create<LocalSocialService>());
    AttributionService::install(create<LocalAttributionService>());
    RewardedVideoService::install(create<LocalRewardedVideoService>());
    ProductAnalyticsService::install(create<LocalProductAnalyticsService>());
}

} // namespace platform
