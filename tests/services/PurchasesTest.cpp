#include "platform/device/LocalServices.h"
#include "services/device/TBLXExtension.h"
#include "services/purchases/BillingProvider.h"
#include "tests/services/ServicesTest.h"

#include <atomic>
#include <thread>

using namespace services;
using platform::ServiceEvent;
using platform::StoreService;
using sandbox::web::WebHost;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Says what the test wants, and notes with which receipt a purchase was consumed.
class Store : public platform::LocalStoreService {
public:
    std::vector<std::string> consumed;
    void consume(const std::string& productId, const std::string& receipt) override {
        consumed.push_back(productId + " " + receipt);
    }
    void say(std::string_view type, const std::string& text = "") {
        ServiceEvent event(type, text);
        dispatchEvent(event);
    }
    static std::string purchaseText(const std::string& product, const std::string& data) {
        return R"({"productId":")" + product + R"(","receipt":)" + receiptText(data) + "}";
    }
    static std::string receiptText(const std::string& data) {
        return R"({"signedData":")" + data + R"(","signature":"s"})";
    }
};

class PurchasesTest : public ServicesTest {
protected:
    PurchasesTest() {
        StoreService::install(store);
        for (const auto type : {BillingProviderEvent::BILLING_SUPPORT_OK, BillingProviderEvent::BILLING_SUPPORT_FAIL,
                 BillingProviderEvent::PRODUCTS_RECEIVED_OK, BillingProviderEvent::PURCHASE_OK,
                 BillingProviderEvent::PURCHASE_FAIL, BillingProviderEvent::PURCHASE_END})
            provider->addEventListener(type, [this](platform::Event& event) {
                heard.push_back(std::string(event.type()) + (event.data<std::string>() ? "!" : ""));
            });
        provider->initialize("key", host.address() + std::string(WebHost::RECEIPTS));
    }
    ~PurchasesTest() override { StoreService::install(nullptr); }

    void listProducts(const std::string& purchases = "") {
        store->say(StoreService::PRODUCTS_RECEIVED,
            R"({"details":{"1":{"title":"Gems","description":"","price_amount_micros":990000,"price_currency_code":"USD"},)"
            R"("2":{"title":"","price_amount_micros":"1500000","price_currency_code":"USD"}},"purchases":[)" +
                purchases + "]}");
    }
    void buy(const std::string& product, const std::string& data) {
        store->say(StoreService::PURCHASE_SUCCEEDED, Store::purchaseText(product, data));
    }
    /// The data of the receipts that the web host was asked about.
    std::vector<std::string> posted() {
        std::vector<std::string> receipts;
        for (const auto& request : host.requests(WebHost::RECEIPTS)) {
            const std::string receipt = request.fields.find("receipt")->second;
            const size_t begin = receipt.find(":\"") + 2;
            receipts.push_back(receipt.substr(begin, receipt.find('"', begin) - begin));
        }
        return receipts;
    }

    std::shared_ptr<Store> store = platform::create<Store>();
    std::shared_ptr<BillingProvider> provider = platform::create<BillingProvider>();
    std::vector<std::string> heard;
};

} // namespace

TEST_F(PurchasesTest, asksTheStoreOnceItMayAndKnowsPrices) {
    provider->addProductsList({"2", "1", "2"});
    provider->requestProductsInfo();
    EXPECT_THAT(store->calls, ElementsAre("start"));
    pass(10);
    EXPECT_THAT(store->calls, ElementsAre("start", "products 2"));
    EXPECT_THAT(heard, ElementsAre("billingSupportOk", "productsReceivedOk"));

    listProducts();
    const auto* gems = provider->getProductDataById("1");
    EXPECT_EQ(gems->priceAmount, 0.99);
    EXPECT_EQ(gems->priceText, "0.99 USD");
    EXPECT_EQ(provider->getProductDataById("2")->priceAmount, 1.5);
    EXPECT_FALSE(provider->canBuyProduct("2")) << "it has no title";
    EXPECT_FALSE(provider->canBuyProduct("3"));
    provider->buyProduct("2");
    provider->buyProduct("1");
    EXPECT_EQ(store->calls.back(), "purchase 1");

    heard.clear();
    store->say(StoreService::PRODUCTS_FAILED, "busy");
    store->say(StoreService::PRODUCTS_RECEIVED, "no json");
    store->say(StoreService::PURCHASE_FAILED, "cancelled");
    store->say(StoreService::PURCHASES_DISABLED, "by parents");
    store->say(StoreService::INITIALIZATION_FAILED, "no account");
    EXPECT_THAT(heard, ElementsAre("productsReceivedOk!", "productsReceivedOk!", "purchaseFail!", "purchaseEnd",
                           "billingSupportFail!", "billingSupportFail"));
    EXPECT_TRUE(provider->canBuyProduct("1"));
}

TEST_F(PurchasesTest, validatesOneReceiptAfterAnotherAndConsumesThatVeryOne) {
    listProducts(Store::purchaseText("1", "a") + "," + Store::purchaseText("unknown", "b"));
    buy("1", "c"); // The same product again, while its first purchase still waits.
    buy("1", "c");
    pass(100);
    EXPECT_THAT(posted(), IsEmpty()) << "nobody knows the player yet";

    std::atomic<int> atATime = 0;
    std::atomic<int> most = 0;
    host.setReceiptJudge([&](const WebHost::Fields&) {
        most = std::max(most.load(), ++atATime);
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
        --atATime;
        return "success";
    });
    provider->setUserId(77);
    EXPECT_TRUE(until([&] { return store->consumed.size() == 3; }));
    EXPECT_EQ(most, 1);
    EXPECT_THAT(posted(), ElementsAre("a", "b", "c"));
    EXPECT_THAT(store->consumed, ElementsAre("1 " + Store::receiptText("a"), "unknown " + Store::receiptText("b"),
                                     "1 " + Store::receiptText("c")));
    const auto request = host.requests(WebHost::RECEIPTS).front();
    EXPECT_EQ(request.fields.find("userId")->second, "77");
    EXPECT_EQ(request.fields.find("price")->second + request.fields.find("currency")->second, "0.99USD");
    EXPECT_EQ(host.requests(WebHost::RECEIPTS)[1].fields.count("price"), 0u);
}

TEST_F(PurchasesTest, aRefusedOrLostReceiptKeepsNobodyElseWaiting) {
    host.setReceiptJudge([](const WebHost::Fields& fields) {
        return fields.find("receipt")->second.find("good") == std::string::npos ? "success?" : "success\n";
    });
    provider->setUserId(77);
    buy("1", "bad");
    buy("1", "good");
    EXPECT_TRUE(until([&] { return store->consumed.size() == 1; }));
    EXPECT_THAT(posted(), ElementsAre("bad", "good"));

    host.misbehave(WebHost::RECEIPTS, {.times = 1, .status = 500});
    buy("1", "lost good");
    pass(1000);
    buy("1", "next good");
    EXPECT_TRUE(until([&] { return store->consumed.size() == 2; }));
    pass(1000);
    EXPECT_EQ(posted().size(), 4u) << "what failed waits for the store's next list";
    listProducts(Store::purchaseText("1", "lost good"));
    EXPECT_TRUE(until([&] { return store->consumed.size() == 3; }));
}

TEST_F(PurchasesTest, whatWasRefusedIsAskedForAgainMuchLater) {
    std::atomic<bool> isWell = false;
    host.setReceiptJudge([&](const WebHost::Fields&) { return isWell ? "success" : "<html>Back soon</html>"; });
    provider->addProductsList({"1"});
    store->say(StoreService::INITIALIZED);
    provider->setUserId(77);
    buy("1", "paid");
    ASSERT_TRUE(until([&] { return posted().size() == 1; }));
    pass(1000);
    isWell = true;
    store->calls.clear();
    pass(60'000);
    EXPECT_THAT(store->calls, IsEmpty());
    pass(600'000);
    EXPECT_THAT(store->calls, ElementsAre("products 1"));
    listProducts(Store::purchaseText("1", "paid"));
    EXPECT_TRUE(until([&] { return store->consumed.size() == 1; }));
}

TEST_F(PurchasesTest, aPaymentIsReportedOnceHoweverOftenItIsRefused) {
    const auto publisher = platform::create<platform::LocalPublisherService>();
    platform::PublisherService::install(publisher);
    TBLXExtension::instance().checkGDPR("", 1, {[](bool) {}});
    pass(100);
    host.setReceiptJudge([](const WebHost::Fields&) { return "refused"; });
    provider->setUserId(77);
    buy("1", "paid");
    ASSERT_TRUE(until([&] { return posted().size() == 1; }));
    pass(1000);
    listProducts(Store::purchaseText("1", "paid"));
    ASSERT_TRUE(until([&] { return posted().size() == 2; }));

    const auto nextStart = platform::create<BillingProvider>();
    nextStart->initialize("key", host.address() + std::string(WebHost::RECEIPTS));
    nextStart->setUserId(77);
    listProducts(Store::purchaseText("1", "paid"));
    ASSERT_TRUE(until([&] { return posted().size() == 3; }));
    EXPECT_EQ(std::ranges::count(publisher->calls, "payment"), 1);
    platform::PublisherService::install(nullptr);
}

TEST_F(PurchasesTest, whatCouldNotBeConsumedIsAskedForAgain) {
    provider->addProductsList({"1"});
    store->say(StoreService::INITIALIZED);
    provider->setUserId(77);
    buy("1", "paid");
    ASSERT_TRUE(until([&] { return store->consumed.size() == 1; }));
    store->say(StoreService::CONSUME_FAILED, "busy");
    store->calls.clear();
    pass(601'000);
    EXPECT_THAT(store->calls, ElementsAre("products 1"));
}

TEST_F(PurchasesTest, aListFromBeforeAPurchaseDoesNotForgetIt) {
    host.misbehave(WebHost::RECEIPTS, {.times = 1, .delayMilliseconds = 500});
    provider->setUserId(77);
    buy("1", "first");
    buy("2", "second");
    listProducts(Store::purchaseText("1", "first"));
    EXPECT_TRUE(until([&] { return store->consumed.size() == 2; }));
}
