#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/MobileBillingManager.h"
#include "game/managers/ShopManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/SubscriptionsManager.h"
#include "game/managers/TimerChestsManager.h"
#include "game/managers/TournamentShopManager.h"
#include "platform/device/LocalServices.h"
#include "platform/formats/Archive.h"
#include "proto/daily.pb.h"
#include "proto/dictionary.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/items.pb.h"
#include "proto/services.pb.h"
#include "proto/shop.pb.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/IAmplitudeController.h"
#include "services/purchases/BillingProvider.h"
#include "tests/game/managers/HomeSession.h"

using namespace game::managers;
using namespace game::navigation;
using game::core::Core;
using testing::ElementsAre;

namespace {

/// Somebody with money, and all that it can buy.
class MarketTest : public tests::HomeSession {
protected:
    std::string heard;

    platform::Callback<void()> hear(const char* what) {
        return {listener.get(), [this, what] { heard += what; }};
    }
    void makePoor() { player().balance.assign(player().balance.size(), 0); }
};

// --- The shop ---

TEST_F(MarketTest, TheShopSellsForWhatItSaysAndNothingToWhoCanNotPay) {
    ASSERT_TRUE(comeHome());
    auto& shop = ShopManager::getInstance();
    settle();
    const auto chest = *std::ranges::find(shop.premiumItems(), 501, &game::data::ItemData::artikulId);
    ASSERT_GT(chest->price().coins(), 0);
    auto expected = user.resources();
    expected.subtraction(chest->price());
    const auto chests = [] {
        return ItemsManager::getInstance().chests().size() + TimerChestsManager::getInstance().timerChests().size();
    };
    const size_t before = chests();
    server.misbehave<proto::shop::shopBuyPremiumItem>(
        {.times = 1, .cutAfter = 3}); // The line breaks within the answer.
    shop.buyItem(chest, true, hear("bought "), hear("refused "));
    EXPECT_FALSE(ItemsManager::getInstance().containersEnabled());
    settle();
    EXPECT_TRUE(user.resources().isEqual(expected));
    EXPECT_EQ(chests(), before + 1);
    EXPECT_TRUE(ItemsManager::getInstance().containersEnabled());

    screen.log.clear();
    makePoor();
    shop.buyItem(chest, true, hear("bought "), hear("refused "));
    settle();
    EXPECT_EQ(heard, "bought refused ");
    EXPECT_EQ(chests(), before + 1);
    EXPECT_THAT(screen.log, ElementsAre("not enough 1"));
}

TEST_F(MarketTest, WhoBuysWhatIsNoLongerOfferedIsToldSoAndSeesWhatIs) {
    ASSERT_TRUE(comeHome());
    auto& shop = ShopManager::getInstance();
    settle();
    const auto former = shop.premiumItems().front();
    former->shopItemId = 4711;
    shop.buyItem(former, true, hear("bought "), hear("refused "));
    settle();
    EXPECT_EQ(heard, "refused ");
    EXPECT_THAT(screen.log, ElementsAre("offer expired"));
    EXPECT_NE(shop.premiumItems().front()->shopItemId, 4711);
}

TEST_F(MarketTest, WhatIsSoldOnceGoesFromTheShelfUntilThereAreOtherOffers) {
    ASSERT_TRUE(comeHome());
    auto& shop = ShopManager::getInstance();
    settle();
    ASSERT_EQ(shop.items().size(), 3u);
    const auto card = shop.items().front();
    shop.buyItem(card, false);
    shop.buyItem(card, false); // A second tap.
    settle();
    EXPECT_EQ(shop.items().size(), 2u);
    shop.updateShopInfo();
    settle();
    EXPECT_EQ(shop.items().size(), 2u);

    shop.regenShopItems();
    settle();
    ASSERT_EQ(shop.items().size(), 3u);
    shop.buyItem(shop.items().front(), false);
    clock->advance(8 * 3'600'000); // They come by themselves.
    passSeconds(2);
    EXPECT_EQ(shop.items().size(), 3u);
}

TEST_F(MarketTest, AShopThatChangesInThisVeryMomentIsAskedAgain) {
    using namespace proto::shop;
    int asked = 0;
    server.on<shopGetInfo>([&](auto&, const auto&, auto& answer) { answer.set_regen_backtimer(++asked == 1 ? 2 : 0); });
    ASSERT_TRUE(comeHome());
    ShopManager::getInstance().regenShopItems();
    passSeconds(3);
    EXPECT_EQ(asked, 3);
}

TEST_F(MarketTest, AChestThatOpensWithTimeCostsWhatThePlayerWasTold) {
    ASSERT_TRUE(comeHome());
    auto& chests = TimerChestsManager::getInstance();
    for (const bool isPremium : {false, true}) {
        sandbox::game::Ledger(server, player()).setTrigger(sandbox::game::Trigger::PREMIUM, isPremium);
        order("chest", "504");
        chests.startUnlockContainer(chests.timerChests().front()->itemData(), {}, {});
        settle();
        clock->advance(899'000);
        passSeconds(1);
        const auto chest = chests.timerChests().front();
        const int price = chest->currentOpenPrice().diamonds();
        const int diamonds = user.resources().diamonds();
        EXPECT_EQ(price, isPremium ? 5 : 8);
        chests.openUnlockedContainer(chest, true, {}, {});
        settle();
        EXPECT_EQ(user.resources().diamonds(), diamonds - price);
    }
}

TEST_F(MarketTest, AChestThatWasThereBeforeNewContentCostsWhatThatSays) {
    ASSERT_TRUE(comeHome());
    order("chest", "504");
    const auto price = [] { return TimerChestsManager::getInstance().timerChests().front()->currentOpenPrice(); };
    ASSERT_NE(price().diamonds(), 7);
    proto::main::DictionaryData changed; // All else stays.
    auto& chest = *changed.add_item_artikuls();
    chest = *game::dic().getItemArtikul(504);
    chest.mutable_container()->mutable_open_price()->Set(1, 7);
    web.putDictionary("dictionary_en.bin", platform::deflateZlib(changed.SerializeAsString()));
    sandbox::game::announceDictionaries(server);
    EXPECT_TRUE(until([&] { return price().diamonds() == 7; })) << price().toString();
}

// --- Whatever happens to a purchase ---

class InterruptedPurchaseTest : public MarketTest {
protected:
    struct Deal {
        std::function<void()> begin;
        game::core::ResourcesData price;
        int artikulId;
        int count;
    };
    /// One of each kind.
    std::vector<Deal> deals() {
        auto& shop = ShopManager::getInstance();
        auto& tournamentShop = TournamentShopManager::getInstance();
        player().shelf = {};
        shop.updateShopInfo();
        settle();
        const auto dealFor = [](const BaseShopManager::ItemPtr& item, std::function<void()> begin) {
            return Deal{std::move(begin), item->price(), item->artikulId(), item->currentDurab()};
        };
        const auto potion = shop.premiumItems().front(), chest = shop.premiumItems().back(),
                   card = shop.items().front(), prize = tournamentShop.items().front();
        return {dealFor(potion, [&shop, potion] { shop.buyItem(potion, true); }),
            dealFor(chest, [&shop, chest] { shop.buyItem(chest, true); }),
            dealFor(card, [&shop, card] { shop.buyItem(card, false); }),
            dealFor(prize, [&tournamentShop, prize] { tournamentShop.buyItem(prize); }),
            {[] { BillingManager::getInstance().requestBuyRewardOption(21); },
                game::core::ResourcesData(std::vector{0, 50}), 502, 3}};
    }
    int countOf(int artikulId) {
        int count = 0;
        for (const auto& item : player().items)
            count += item.artikulId == artikulId ? item.count : 0;
        return count + int(std::ranges::count(player().timerChests, artikulId, &sandbox::game::TimerChest::artikulId));
    }
    void beginAnew() {
        Core::destroy();
        ASSERT_TRUE(comeHome());
        settle();
    }
};

TEST_F(InterruptedPurchaseTest, ItIsPaidOnceAndBroughtOnce) {
    ASSERT_TRUE(comeHome());
    player().balance.assign(player().balance.size(), 1'000);
    user.requestGetBalance();
    settle();
    std::vector<int> before;
    const std::pair<const char*, std::function<void()>> interruptions[]{
        {"the line breaks", [this] { host->cutLines(); }}, {"the game is killed", [this] { beginAnew(); }},
        {"the game is killed before it hears what came of it", [&] {
             EXPECT_TRUE(until([&] { return player().balance != before; }));
             beginAnew();
         }}};
    for (const auto& [name, happen] : interruptions)
        for (size_t i = 0; i < deals().size(); ++i) {
            SCOPED_TRACE(std::string(name) + ", deal " + std::to_string(i));
            const auto deal = deals()[i];
            before = player().balance;
            const int count = countOf(deal.artikulId);
            auto expected = game::core::ResourcesData(before);
            expected.subtraction(deal.price);
            deal.begin();
            happen();
            settle();
            EXPECT_TRUE(expected.isEqual(game::core::ResourcesData(player().balance)));
            EXPECT_EQ(countOf(deal.artikulId), count + deal.count);
            EXPECT_EQ(user.resources().resourcesRaw(), player().balance);
        }
}

// --- Offers for resources ---

TEST_F(MarketTest, AnOfferForResourcesIsPaidOnceAndToldInEveryCase) {
    ASSERT_TRUE(comeHome());
    auto& billing = BillingManager::getInstance();
    billing.addEventListener(BillingManager::RESOURCE_REWARD_OPTION_BOUGHT, hear("announced "));
    constexpr int PURSE = 26; // 20 diamonds for 900 coins.
    const auto before = user.resources();
    billing.requestBuyRewardOption(PURSE, hear("closed "));
    settle();
    EXPECT_EQ(user.resources().diamonds(), before.diamonds() - 20);
    EXPECT_EQ(user.resources().coins(), before.coins() + 900);

    makePoor();
    billing.requestBuyRewardOption(PURSE, hear("closed "));
    settle();
    server.misbehave<proto::services::buyRewardOption>({.times = 1, .errorCode = -401});
    billing.requestBuyRewardOption(PURSE, hear("closed "));
    settle();
    EXPECT_EQ(heard, "announced closed closed closed ");
    EXPECT_THAT(screen.log, ElementsAre("not enough 2", "server stops"));
}

TEST_F(MarketTest, BadgesTellOfOffersThatWereNotLookedAt) {
    ASSERT_TRUE(comeHome());
    auto& billing = BillingManager::getInstance();
    settle();
    std::vector<int> ids;
    billing.getActiveOptions(2, {listener.get(), [&](const std::vector<int>& active) { ids = active; }});
    settle();
    ASSERT_EQ(ids.size(), 6u);
    for (const int id : ids) {
        EXPECT_TRUE(billing.newBankRubiesOptionIndicator().haveChanges());
        billing.setOptionSeen(id);
    }
    EXPECT_FALSE(billing.newBankRubiesOptionIndicator().haveChanges());
    EXPECT_TRUE(billing.newBankChestsOptionIndicator().haveChanges());
    billing.saveSeenOptions();
    Core::destroy();
    ASSERT_TRUE(comeHome());
    settle();
    EXPECT_FALSE(billing.newBankRubiesOptionIndicator().haveChanges());
}

TEST_F(MarketTest, TheOfferThatGivesJustEnough) {
    ASSERT_TRUE(comeHome());
    const auto found = [](std::vector<int> ids, int amount) {
        const auto option = BillingManager::getMinimalPaymentOptionForResource(ids, 2, amount);
        return option ? option->billing_option().option_id() : 0;
    };
    // 80, 250, 700 and 1500 diamonds; 27 gives none.
    EXPECT_EQ(found({14, 12, 27, 13, 11}, 0), 11);
    EXPECT_EQ(found({14, 12, 27, 13, 11}, 251), 13);
    EXPECT_EQ(found({11, 12, 13}, 5000), 13);
    EXPECT_EQ(found({27, 999}, 1), 0);
}

TEST_F(MarketTest, APromoCodeBringsItsGiftOnce) {
    ASSERT_TRUE(comeHome());
    const auto activate = [this](const char* code) {
        BillingManager::getInstance().requestActivatePromoCode(
            code, hear("yes "), {listener.get(), [this](int error) { heard += std::to_string(error) + " "; }});
        settle();
    };
    const int coins = user.resources().coins();
    for (const char* code : {"WELCOME", "welcome", "NOBODY", "OLD", "GONE", "SLOWLY", "TOMORROW"})
        activate(code);
    EXPECT_EQ(heard, "yes -4 -1 -2 -3 -5 -6 ");
    EXPECT_EQ(user.resources().coins(), coins + 500);
}

TEST_F(MarketTest, AnOfferForOnePlayerIsShownOnceAndEndsInItsTime) {
    ASSERT_TRUE(comeHome());
    auto& billing = BillingManager::getInstance();
    for (const char* id : {"43", "42", "41", "46"})
        order("offer", id);
    EXPECT_THAT(screen.log, ElementsAre("offer 43"));
    ASSERT_EQ(billing.personalOptions().size(), 4u);
    ASSERT_EQ(billing.personalOptionGroupsData().size(), 1u);
    EXPECT_EQ(billing.personalOptionGroupsData()[0].options()[0].optionId(), 41) << "in their order";
    screen.closePersonalOption();
    settle();
    EXPECT_THAT(screen.log, ElementsAre("offer 43", "offer 46")) << "the others of the group are no news";

    passSeconds(61); // It asks by itself.
    EXPECT_TRUE(billing.personalOptions().empty());

    // One list can't be read: the next ones can.
    using Wrong = proto::services::activatePromoCode::Request;
    server.on<proto::services::getPersonalOptions, Wrong>(
        [](auto&, const auto&, Wrong& answer) { answer.set_promo_code("\x7f\x7f\x7f\x7f\xff"); });
    billing.updatePersonalOptions();
    settle();
    sandbox::game::registerOffers(server);
    order("offer", "46");
    EXPECT_EQ(billing.personalOptions().size(), 1u);
    passSeconds(61);

    // The session ends before the answer: the next one asks anew.
    order("offer", "45");
    billing.updatePersonalOptions();
    Core::destroy();
    ASSERT_TRUE(comeHome());
    billing.updatePersonalOptions();
    passSeconds(61);
    EXPECT_TRUE(billing.personalOptions().empty());
}

// --- The store ---

/// A phone with a store in which the player has money.
class StoreTest : public MarketTest {
protected:
    std::shared_ptr<platform::LocalStoreService> store;
    std::shared_ptr<BillingManager> billing = theOnly<MobileBillingManager>();

    /// Managers live as long as the process.
    template <class Variant>
    static std::shared_ptr<BillingManager> theOnly() {
        static const auto variant = platform::create<Variant>();
        return variant;
    }

    StoreTest() {
        BillingManager::setInstance(billing);
        web.setReceiptJudge([this](const auto& fields) { return sandbox::game::acceptReceipt(server, fields); });
        restartStore();
    }
    ~StoreTest() override {
        Core::destroy();
        platform::StoreService::install(nullptr);
        BillingManager::setInstance(theOnly<BillingManager>());
    }

    /// As with a new start of the program.
    void restartStore() {
        store = platform::create<platform::LocalStoreService>();
        platform::StoreService::install(store);
        services::BillingProvider::getInstance().initialize(
            "key", web.address() + std::string(sandbox::web::WebHost::RECEIPTS));
    }
    void buyDiamonds() { billing->buyPaymentOption(game::dic().getPaymentOption(11), false); }
    bool isConsumed() { return std::ranges::count(store->calls, "consume 11") > 0; }
    void comeHomeToStore() {
        ASSERT_TRUE(comeHome());
        ASSERT_TRUE(until([this] { return billing->getPriceStringForOption(11) != "?"; }));
    }
};

TEST_F(StoreTest, WhatWasPaidIsValidatedAndThenForgottenByTheStore) {
    comeHomeToStore();
    billing->addEventListener(BillingManager::PAYMENT_OPTION_BOUGHT, hear("announced "));
    const int before = user.resources().diamonds();
    buyDiamonds();
    EXPECT_TRUE(until([this] { return isConsumed(); }));
    settle();
    EXPECT_EQ(user.resources().diamonds(), before + 80);
    EXPECT_EQ(heard, "announced ");

    store->mood = platform::StandIn::Mood::REFUSING; // The player thinks better of it.
    buyDiamonds();
    settle();
    EXPECT_EQ(user.resources().diamonds(), before + 80);
}

TEST_F(StoreTest, WhoseAccountWasMergedWhileHeWasAwayPaysForTheOneThatStays) {
    comeHomeToStore();
    auto& stays = server.createPlayer();
    stays.otherDeviceKeys.push_back(std::exchange(player().deviceKey, ""));
    const int before = stays.balance[1];
    host->cutLines();
    loop.advance(20'000);
    buyDiamonds();
    EXPECT_TRUE(until([this] { return isConsumed(); }));
    EXPECT_EQ(stays.balance[1], before + 80);
}

TEST_F(StoreTest, APaymentSurvivesWhateverHappensAndIsCreditedOnce) {
    comeHomeToStore();
    const int before = user.resources().diamonds();
    // The receipt never arrives, and the program is killed.
    web.misbehave(sandbox::web::WebHost::RECEIPTS, {.times = 1, .isSilent = true});
    buyDiamonds();
    settle();
    EXPECT_EQ(user.resources().diamonds(), before + 80) << "the host has heard of it, the client has not";
    web.behave();
    settle(); // A killed program waits for no answer.
    Core::destroy();
    restartStore();
    comeHomeToStore();
    EXPECT_TRUE(until([this] { return isConsumed(); }));
    settle();
    EXPECT_EQ(user.resources().diamonds(), before + 80);

    // The host is out of reach for the rest of the session.
    web.close();
    store->calls.clear();
    buyDiamonds();
    settle();
    EXPECT_EQ(user.resources().diamonds(), before + 80);
    buyDiamonds(); // The store knows that it is paid.
    settle();
    web.open();
    EXPECT_FALSE(isConsumed());
    Core::destroy();
    comeHomeToStore();
    EXPECT_TRUE(until([this] { return isConsumed(); }));
    settle();
    EXPECT_EQ(user.resources().diamonds(), before + 160);

    // A phone without a line loses host and store at once, and gets both back.
    web.close();
    store->calls.clear();
    buyDiamonds();
    settle();
    store->mood = platform::StandIn::Mood::REFUSING;
    passSeconds(60);
    web.open();
    passSeconds(20);
    store->mood = platform::StandIn::Mood::WILLING;
    EXPECT_FALSE(isConsumed());
    passSeconds(10);
    EXPECT_TRUE(until([this] { return isConsumed(); }));
    passSeconds(60);
    EXPECT_EQ(user.resources().diamonds(), before + 240);
}

TEST_F(StoreTest, APaymentThatTheStoreLetsThroughLateHoldsNobodyInHisDuel) {
    comeHomeToStore();
    for (const bool isInDuel : {true, false}) {
        Core::userState().setInCombat(isInDuel);
        web.misbehave(sandbox::web::WebHost::RECEIPTS, {.times = 1, .delayMilliseconds = 500});
        store->calls.clear();
        bool isLocked = false;
        buyDiamonds();
        EXPECT_TRUE(until([&] {
            isLocked |= !game.locks.state().isTouchable;
            return isConsumed();
        }));
        EXPECT_EQ(isLocked, !isInDuel);
    }
}

TEST_F(StoreTest, WithoutAStoreThereIsNoPriceAndNoOfferForMoney) {
    store->mood = platform::StandIn::Mood::REFUSING;
    services::BillingProvider::getInstance().clearProductsList();
    ASSERT_TRUE(comeHome());
    settle();
    EXPECT_EQ(billing->getPriceStringForOption(999), "?");
    const auto unknown = std::make_shared<proto::main::dictionaryData::PaymentOption>();
    unknown->mutable_billing_option()->set_option_id(999);
    billing->buyPaymentOption(unknown, false);
    EXPECT_THAT(screen.log, ElementsAre("no store"));
}

/// Hears what a purchase was worth.
class Revenue : public services::IAmplitudeController {
public:
    double dollars = 0;

    void setUserId(const std::string&) override {}
    void setUserProperties(corelib::Properties&) override {}
    void revenue(const std::string&, double price, int, const corelib::Properties&) override { dollars = price; }
    void event(std::string_view, std::string_view, const corelib::Properties&) override {}
    void error(std::string_view, const corelib::Properties&) override {}
    void screen(std::string_view) override {}
    void time(std::string_view, std::string_view, int64_t) override {}
};

TEST_F(StoreTest, RevenueIsCountedInDollars) {
    comeHomeToStore();
    const auto revenue = std::make_shared<Revenue>();
    services::Analytics::setControllerForAmplitude(revenue);
    struct Case {
        const char* currency;
        double expected; ///< Of 90 of it; where there is no rate, what the caller says.
    };
    for (const auto& [currency, expected] :
        {Case{"RUB", 0.99}, Case{"UAH", 2.2}, Case{"KZT", 0.190385}, Case{"EUR", 7}}) {
        platform::ServiceEvent event(platform::StoreService::PRODUCTS_RECEIVED,
            R"({"details":{"11":{"title":"Diamonds","price_amount_micros":90000000,)"
            R"("price_currency_code":")" +
                std::string(currency) + R"("}},"purchases":[]})");
        store->dispatchEvent(event);
        billing->logRevenueByProperties({{"option_id", 11}, {"price", 7}});
        EXPECT_NEAR(revenue->dollars, expected, 1e-5) << currency;
    }
    services::Analytics::setControllerForAmplitude(nullptr);
}

// --- Each day ---

TEST_F(MarketTest, EachDayBringsOneGift) {
    ASSERT_TRUE(comeHome());
    auto& slots = SlotsManager::getInstance();
    EXPECT_FALSE(slots.hasDailyReward());
    clock->advance(86'400'000);
    passSeconds(2); // It asks by itself, and opens the shop.
    EXPECT_TRUE(slots.hasDailyReward());
    EXPECT_TRUE(slots.gotDailyRewardIndicator().haveChanges());
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "shop");
    ScreenManager::getInstance().closeScreenByName("shop");
    slots.checkTime();
    settle();
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "main") << "he has seen it";

    const size_t told = player().announcements.size();
    slots.giveDailyReward(); // Analytics has no list of gifts yet.
    slots.giveDailyReward();
    settle();
    ASSERT_EQ(player().announcements.size(), told + 1) << "it is told of, and the window that tells it takes it";
    EXPECT_EQ(player().announcements.back().gifts.at(0).params, std::vector({0, 5}));
    EXPECT_EQ(slots.continuousTimes(), 2);
    EXPECT_FALSE(slots.gotDailyRewardIndicator().haveChanges());
    EXPECT_GT(slots.dailyRewardBacktimer(), 86'000);
}

TEST_F(MarketTest, SpinsAreFreeThenPaidThenRefused) {
    ASSERT_TRUE(comeHome());
    auto& slots = SlotsManager::getInstance();
    const auto spin = [&] {
        slots.useSlotMachine(
            listener->whileAlive([this](const std::vector<int>& symbols, const proto::common::Reward*) {
                heard += std::to_string(symbols.size()) + " ";
            }),
            hear("refused "));
        settle();
    };
    for (int left = slots.slotMachineTicketCount(); left > 0; --left) {
        EXPECT_EQ(slots.slotMachineTicketCount(), left);
        EXPECT_TRUE(slots.freeAttemptsIndicator().haveChanges());
        spin();
    }
    EXPECT_FALSE(slots.freeAttemptsIndicator().haveChanges());
    EXPECT_EQ(heard, "3 3 3 ");
    makePoor();
    spin();
    EXPECT_EQ(heard, "3 3 3 refused ");
    EXPECT_THAT(screen.log, testing::Contains("not enough 2"));
    order("spins", "2"); // As for a video.
    EXPECT_EQ(slots.slotMachineTicketCount(), 2);
    slots.useSlotMachine({}, {});
    spin(); // Too soon.
    EXPECT_EQ(heard, "3 3 3 refused refused ");
    EXPECT_EQ(slots.slotMachineTicketCount(), 1);
}

TEST_F(MarketTest, WhatTheServerSaysUnreadablyIsARefusalAndMakesNothingFree) {
    ASSERT_TRUE(comeHome());
    server.misbehave<proto::daily::useSlotMachine>({.times = 1, .isRepeatingFields = true});
    const int spins = SlotsManager::getInstance().slotMachineTicketCount();
    SlotsManager::getInstance().useSlotMachine(hear("won "), hear("refused "));
    settle();
    EXPECT_EQ(heard, "refused ");
    EXPECT_EQ(SlotsManager::getInstance().slotMachineTicketCount(), spins);

    server.misbehave<proto::items::getConvertedPrice>(
        {.times = 1, .errorCode = -1}); // Its answer has no place for it and is empty.
    const game::core::ResourcesData price(std::vector{100});
    ItemsManager::getInstance().getConvertedPrice(
        price, listener->whileAlive([&](const game::core::ResourcesData& converted) {
            heard += converted.isEqual(price) ? "as it was" : "free";
        }));
    settle();
    EXPECT_EQ(heard, "refused as it was");
}

TEST_F(MarketTest, TheJackpotNamesItsWinnerAndAnnouncementsWaitForTheWheels) {
    ASSERT_TRUE(comeHome());
    auto& slots = SlotsManager::getInstance();
    slots.addEventListener(SlotsManager::JACKPOT_IS_TAKEN, hear("taken "));
    const int before = user.resources().diamonds();
    order("jackpot", "next");
    int kind = 0;
    slots.useSlotMachine({listener.get(), [&](const std::vector<int>&,
                                              const proto::common::Reward* reward) { kind = reward->reward_id(); }},
        {});
    settle();
    slots.setWheelSpinningNow(true);
    EXPECT_EQ(kind, proto::common::reward::Id::JACKPOT);
    std::shared_ptr<const SlotsManager::Info> info;
    slots.addEventListener(SlotsManager::SLOT_MACHINE_INFO_CHANGED,
        {listener.get(), [&](platform::Event& event) { info = SlotsManager::infoOf(event); }});
    slots.getSlotMachineInfo();
    settle();
    ASSERT_TRUE(info);
    EXPECT_EQ(info->last_jackpot_user().user_id(), user.userId());
    EXPECT_EQ(user.resources().diamonds(), before + info->last_jackpot_value(1));
    EXPECT_EQ(heard, "taken ");

    order("announce", "47");
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "main");
    slots.setWheelSpinningNow(false);
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "eventPaymentSuccess");
}

// --- Subscriptions ---

TEST_F(MarketTest, ASubscriptionLastsItsTimeAndBringsItsRewards) {
    ASSERT_TRUE(comeHome());
    auto& manager = SubscriptionsManager::getInstance();
    SubscriptionsManager::Subscriptions first, second;
    const auto ask = [&] {
        manager.getAllSubscriptions({listener.get(), [&](const auto& all) { first = all; }});
        manager.getAllSubscriptions({listener.get(), [&](const auto& all) { second = all; }});
        settle();
    };
    ask();
    ASSERT_EQ(first.size(), 2u);
    ASSERT_EQ(second.size(), 2u) << "each who asks is answered";
    EXPECT_TRUE(first[0]->isPremium());
    EXPECT_EQ(first[0]->intervalRewardOptions().size(), 2u);
    EXPECT_EQ(first[0]->activeCountdown(), nullptr);

    sandbox::game::Ledger(server, player()).subscribe(SubscriptionData::PREMIUM_SUBSCRIPTION_ID, 100);
    settle();
    EXPECT_TRUE(user.isPremium());
    ask();
    ASSERT_NE(first[0]->activeCountdown(), nullptr);
    EXPECT_EQ(player().announcements.size(), 1u) << "the first day's reward";

    passSeconds(102);
    EXPECT_EQ(manager.getActiveSubscriptionData(SubscriptionData::PREMIUM_SUBSCRIPTION_ID), nullptr);
    EXPECT_FALSE(user.isPremium());
}

} // namespace
