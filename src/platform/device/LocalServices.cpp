/*
 * Plays the phone's services on this machine. Most requests are noted first and then answered
 * through `StandIn::answer`, which picks the notice by the mood, so callers learn the outcome from
 * an event and not from a return value. The store also keeps its unconsumed purchases in
 * `LocalStore`, under one key, and reads them anew for each request. The rewarded video adds a
 * timer between its first notice and its last. `installLocalServices` has to run before
 * `current()` can find any of them.
 */
#include "platform/device/LocalServices.h"

#include "platform/Application.h"
#include "platform/LocalStore.h"
#include "platform/Random.h"
#include "platform/formats/NumberText.h"

namespace platform {

namespace {

constexpr const char* STORE_SCOPE = "localStore";
constexpr const char* OPEN_PURCHASES = "openPurchases";

} // namespace

void LocalPublisherService::askConsent(const std::string&, int agreementVersion) {
    note("consent " + std::to_string(agreementVersion));
    // A refused consent is still a `STATUS` notice: only the level differs, so listeners must read
    // it.
    answer(*this, ServiceEvent(STATUS, "GDPR", "AGREED"), ServiceEvent(STATUS, "GDPR", "DECLINED"));
}

void LocalPublisherService::start(const std::string&, const std::string&) {
    note("start");
}

void LocalStoreService::start(const std::string&, bool) {
    note("start");
    answer(*this, ServiceEvent(INITIALIZED), ServiceEvent(INITIALIZATION_FAILED, "no store"));
}

// Describes the products asked for, and lists every open purchase beside them, whether its id was
// asked for or not. That is how a client gets back what was paid but not consumed before a
// restart.
void LocalStoreService::requestProducts(const std::vector<std::string>& ids) {
    note("products " + std::to_string(ids.size()));
    nlohmann::json details = nlohmann::json::object();
    for (const auto& id : ids) {
        const Product product = describe(id);
        // The price is given in millionths: 0.99 dollars become 990,000.
        details[id] = {{"title", product.title}, {"description", ""},
            {"price_amount_micros", product.dollars * 1'000'000}, {"price_currency_code", "USD"}};
    }
    nlohmann::json purchases = nlohmann::json::array();
    // Held in a variable because `items()` only refers to the object; a temporary could be gone
    // before the loop has run.
    const auto open = openPurchases();
    for (const auto& [id, purchase] : open.items())
        purchases.push_back(purchase);
    answer(*this,
        ServiceEvent(PRODUCTS_RECEIVED, nlohmann::json{{"details", details}, {"purchases", purchases}}.dump()),
        ServiceEvent(PRODUCTS_FAILED, "the store does not answer"));
}

void LocalStoreService::purchase(const std::string& productId) {
    note("purchase " + productId);
    // An open purchase blocks another of the same product until it is consumed, since the store
    // keeps one record for each id.
    if (openPurchases().contains(productId))
        refuse("it is yours already");
    else
        ask(productId, describe(productId));
}

// Decides by the mood alone. A silent store calls neither `sell` nor `refuse`, so the purchase
// stays without an answer. A subclass that really asks may call them later.
void LocalStoreService::ask(const std::string& productId, const Product&) {
    if (mood == Mood::WILLING)
        sell(productId);
    else if (mood == Mood::REFUSING)
        refuse("cancelled");
}

void LocalStoreService::sell(const std::string& productId) {
    const std::string order = std::to_string(Random::number()) + "-" + std::to_string(Random::number());
    const nlohmann::json data{{"orderId", order}, {"productId", productId}};
    // `signedData` is JSON packed as a string within the JSON: whoever reads the receipt must
    // parse a second time to reach the order's id.
    const nlohmann::json purchase{
        {"productId", productId}, {"receipt", {{"signedData", data.dump()}, {"signature", "local"}}}};
    auto open = openPurchases();
    open[productId] = purchase;
    // Stored before the notice is posted. If the client ends in between, the purchase is listed at
    // the next `requestProducts` and isn't lost.
    remember(open);
    const ServiceEvent sold(PURCHASE_SUCCEEDED, purchase.dump());
    // The outcome is settled already, so both moods get the same notice. The form with one notice
    // would drop it if a subclass sold while the mood was refusing.
    answer(*this, sold, sold);
}

void LocalStoreService::refuse(const std::string& reason) {
    const ServiceEvent refused(PURCHASE_FAILED, reason);
    // Passed twice, because the form with one notice answers only when willing, and a refusal must
    // be heard from a refusing store as well.
    answer(*this, refused, refused);
}

void LocalStoreService::consume(const std::string& productId, const std::string&) {
    note("consume " + productId);
    if (mood == Mood::WILLING) {
        auto open = openPurchases();
        // Erasing an unknown id changes nothing, and the answer is a success all the same.
        open.erase(productId);
        remember(open);
    }
    answer(*this, ServiceEvent(CONSUME_SUCCEEDED, productId), ServiceEvent(CONSUME_FAILED, productId));
}

nlohmann::json LocalStoreService::openPurchases() {
    const auto* known = LocalStore::getInstance().find(STORE_SCOPE, OPEN_PURCHASES);
    // Gives a copy, so changes count only after `remember`. A missing entry or one of another type
    // is taken for no purchases.
    return known && known->is_object() ? *known : nlohmann::json::object();
}

void LocalStoreService::remember(const nlohmann::json& openPurchases) {
    LocalStore::getInstance().set(STORE_SCOPE, OPEN_PURCHASES, openPurchases);
    // Flushed at once and not left for later, since a purchase has to outlast the client.
    LocalStore::getInstance().flush(STORE_SCOPE);
}

void LocalPushService::registerDevice(const std::string&) {
    note("register");
    // On refusal the text is empty and the level holds the error, under the same type of notice.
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
    // A willing service without a player's id fails with "nobody", a refusing one with "refused".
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
    // Only the first notice of each list is ever raised here.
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
    // The notice is posted and the timer started in the same call; the mood is asked again below
    // because `answer` doesn't tell what it chose. A refused video never starts the timer, so it
    // brings neither reward nor `CLOSED`.
    answer(*this, ServiceEvent(STARTED, place), ServiceEvent(SHOW_FAILED, "no video"));
    if (mood == Mood::WILLING)
        _video.start(VIDEO_MILLISECONDS, {this, [this, place] { finish(place); }});
}

// Runs when the timer ends, and goes by the mood of that moment: if it is no longer willing, the
// notices are left out, though the report is still sent. `isClosedEarly` is read here too, so it
// can be set while the video runs.
void LocalRewardedVideoService::finish(const std::string& place) {
    if (!isClosedEarly) {
        const auto& host = Application::getInstance().descriptor("webHost");
        _report = HttpClient::send(
            {.url = host + REPORT, .fields = {{"user", _userId}, {"place", place}}, .isPost = true}, {});
        answer(*this, ServiceEvent(REWARDED, place));
    }
    // Posted after the reward, so that a listener knows of the reward before it hears of the
    // closing.
    answer(*this, ServiceEvent(CLOSED, place));
}

void LocalProductAnalyticsService::sendEvent(const std::string& title, const nlohmann::json& properties) {
    // Empty properties add nothing: the note is the bare title.
    note(title + (properties.empty() ? "" : " " + properties.dump()));
}

void LocalProductAnalyticsService::sendRevenue(const std::string& productId, int quantity, double price) {
    note("revenue " + productId + " x" + std::to_string(quantity) + " " + shortestText(price));
}

void installLocalServices() {
    // `answer` calls `shared_from_this`, so each service must be owned by a shared pointer, which
    // its slot then holds.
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
