#include "platform/device/LocalServices.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(LocalStoreService, listsAPurchaseUntilItIsConsumed) {
    Loop loop;
    const auto store = create<LocalStoreService>();
    std::vector<std::string> heard;
    for (const auto type :
        {StoreService::PRODUCTS_RECEIVED, StoreService::PURCHASE_SUCCEEDED, StoreService::PURCHASE_FAILED})
        store->addEventListener(type, [&](Event& event) { heard.push_back(dynamic_cast<ServiceEvent&>(event).text); });

    store->purchase("7");
    EXPECT_TRUE(heard.empty()) << "no device answers inside the call";
    store->requestProducts({"7"});
    loop.turn();
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(nlohmann::json::parse(heard[1])["purchases"][0]["productId"], "7");

    store->consume("7", "");
    store->requestProducts({"7"});
    store->mood = StandIn::Mood::REFUSING;
    store->purchase("8");
    store->mood = StandIn::Mood::SILENT;
    store->purchase("9");
    loop.turn();
    ASSERT_EQ(heard.size(), 4u);
    EXPECT_TRUE(nlohmann::json::parse(heard[2])["purchases"].empty());
    EXPECT_EQ(heard[3], "cancelled");
}
