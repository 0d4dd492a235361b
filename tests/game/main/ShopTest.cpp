#include "display/Image.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/main/StoreCounter.h"
#include "game/managers/ShopManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/TournamentShopManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/main/PersonalOptionButton.h"
#include "game/screens/shop/ShopBankView.h"
#include "game/ui/background/Background.h"
#include "game/ui/offers/PersonalOptionInGroup.h"
#include "proto/Dictionary.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/events.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/main.pb.h"
#include "proto/services.pb.h"
#include "proto/shop.pb.h"
#include "sandbox/game/modules/Modules.h"
#include "tests/game/main/DuelClient.h"
#include "toolkit/popup/PopupOrganizer.h"

using namespace game::managers;
using namespace game::navigation;
using game::navigation::ScreenNames;

namespace {

/// Tells its prices, which are new ones, when the test wants it to.
class SlowStore : public game::main::StoreCounter {
public:
    void requestProducts(const std::vector<std::string>& ids) override { _asked = ids; }
    void answer() { StoreCounter::requestProducts(_asked); }

protected:
    Product describe(const std::string& productId) const override {
        return {StoreCounter::describe(productId).title, 77};
    }

private:
    std::vector<std::string> _asked;
};

/// A player with money in the shop.
class ShopTest : public tests::ClientTest {
protected:
    ScreenManager& screens = ScreenManager::getInstance();
    UserManager& user = UserManager::getInstance();

    void SetUp() override {
        openStore();
        start();
        ASSERT_TRUE(runToHome()) << shownText();
    }
    /// For a minute.
    void offer(const std::string& optionId) { server->orders().at("offer").second(optionId); }
    static bool isWindowOpen() { return toolkit::PopupOrganizer::hasOpenObjects(); }
    bool openShop(const std::string& tab, const std::string& bankTab = "") {
        return screens.openScreenByName(ScreenNames::SHOP, std::make_shared<ShopScreenParams>(tab, bankTab)) &&
               runToScreen(ScreenNames::SHOP);
    }
};

TEST_F(ShopTest, offersThatWereRefusedAsTheSessionBeganComeAllTheSame) {
    pause();
    auto& shelf = server->findPlayer(user.userId())->shelf;
    shelf = {}; // Its cards are chosen when somebody asks.
    server->misbehave<proto::shop::shopGetInfo>({.times = 1, .errorCode = -1});
    game::core::Core::reinit();
    EXPECT_TRUE(runUntil([&] { return !shelf.cards.empty(); })) << "nobody asks again";
}

TEST_F(ShopTest, AChestIsBoughtWithCoinsOnceHoweverOftenTheButtonIsTapped) {
    ASSERT_TRUE(openShop("chests"));
    pause();
    takePicture("shop_chests");
    const int coins = user.resources().coins();
    tap("Wooden chest");
    ASSERT_TRUE(runToScreen(ScreenNames::BUY_ITEM));
    pause();
    takePicture("shop_buy_chest");
    server->misbehave<proto::shop::shopBuyPremiumItem>(
        {.times = 1, .cutAfter = 2}); // The line breaks within the answer.
    tapTwice("Buy");
    EXPECT_TRUE(runUntil([&] { return user.resources().coins() != coins; }));
    EXPECT_TRUE(runToScreen(ScreenNames::OPEN_CHEST)); // What is new is opened at once.
    EXPECT_EQ(user.resources().coins(), coins - 200);
}

TEST_F(ShopTest, BetweenABoughtChestAndItsOpeningTheSkyStaysAsItIs) {
    constexpr int X = 1'705, Y = 815; // Nothing else comes there.
    constexpr int UNSEEN = 20;        // Of 255.
    setLine("near");                  // On others the waiting screen comes over it.
    ASSERT_TRUE(openShop("chests"));
    tap("Wooden chest");
    ASSERT_TRUE(runToScreen(ScreenNames::BUY_ITEM));
    pause();
    const auto colour = [this] {
        const auto picture = display->takePicture(false);
        const auto* pixel = picture.at(X * picture.width / 1720, Y * picture.height / 1080);
        return std::vector<int>(pixel, pixel + 3);
    };
    const auto before = colour();
    tap("Buy");
    EXPECT_TRUE(runUntil([&] {
        const auto now = colour();
        for (size_t i = 0; i < before.size(); ++i)
            EXPECT_NEAR(now[i], before[i], UNSEEN) << "in " << screens.currentScreenName();
        return screens.currentScreenName() == ScreenNames::OPEN_CHEST && isTouchable();
    }));
}

TEST_F(ShopTest, AScreenThatNeverComesLeavesNoBackgroundBehind) {
    pause();
    webHost.misbehave("/static/assets/common/screen.shop.bg", {.delayMilliseconds = 5'000});
    screens.openScreenByName(ScreenNames::SHOP);
    run(1);
    screens.openScreenByName(ScreenNames::MEDALS); // As an event or a bought chest may.
    const auto& background = *tests::findView<game::ui::Background>(display->stage());
    ASSERT_TRUE(runUntil([&] {
        for (const auto* picture : tests::findViews<display::Image>(background))
            EXPECT_TRUE(picture->texture()->isReady()) << "black";
        return screens.currentScreenName() == ScreenNames::MEDALS && isTouchable();
    }));
}

TEST_F(ShopTest, WhoGivesItUpBeforeItCameIsFree) {
    provoke("Error while downloading file");
    pause();
    webHost.misbehave("/static/assets/common/screen.shop.bg", {.isSilent = true});
    const std::function<void()> ways[]{
        [&] { screens.closeScreenByName(ScreenNames::SHOP); },
        [&] { // Also when the line breaks meanwhile.
            gameHost->cutLines();
            goBack();
        },
    };
    for (const auto& giveUp : ways) {
        screens.openScreenByName(ScreenNames::SHOP);
        run(2);
        ASSERT_FALSE(isTouchable());
        giveUp();
        EXPECT_TRUE(runUntil([this] { return isTouchable(); }, 12)); // So long one waits for pictures.
        EXPECT_EQ(screens.currentScreenName(), ScreenNames::MAIN);
        run(12);
        EXPECT_TRUE(isTouchable());
    }
}

TEST_F(ShopTest, WhoLacksCoinsFindsThemFirst) {
    server->findPlayer(user.userId())->contentLock.clear();
    user.openBank(proto::common::Resources::COINS);
    ASSERT_TRUE(runToScreen(ScreenNames::SHOP));
    const auto firstOffer = [this] {
        const auto* tile = tests::findView<game::ui::BankOption>(display->stage());
        return tile && tile->hasVisibleArea() ? tile->paymentOption()->billing_option().title() : "";
    };
    EXPECT_TRUE(runUntil([&] { return firstOffer() == "900 coins"; })) << firstOffer();
    pause();
    takePicture("shop_coins");
    tap("Rubies");
    EXPECT_TRUE(runUntil([&] { return firstOffer() == "80 rubies"; })) << firstOffer();
}

TEST_F(ShopTest, ASecondTapBuysNothingMore) {
    const auto balance = [&] { return server->findPlayer(user.userId())->balance; };
    server->findPlayer(user.userId())->dailyGifts.freeSpins = 0;
    server->findPlayer(user.userId())->balance.assign(balance().size(), 1'000);
    ASSERT_TRUE(openShop("slots"));
    SlotsManager::getInstance().checkTime();
    user.requestGetBalance();
    const auto buyItem = [&](const BaseShopManager::ItemPtr& item, bool isPrize) {
        screens.openScreenByName(ScreenNames::BUY_ITEM, std::make_shared<BuyItemScreenParams>(item, isPrize));
    };
    const auto potion = ShopManager::getInstance().premiumItems().front();
    const auto prize = TournamentShopManager::getInstance().items().front();
    const struct {
        std::function<void()> open;
        const char* button;
        game::core::ResourcesData price;
    } purchases[]{
        {[] {}, "Spin", game::dic().getServicePrice(1)},
        {[&] { buyItem(potion, false); }, "Buy", potion->price()},
        {[&] { buyItem(prize, true); }, "Buy", prize->price()},
        {[&] {
             screens.openScreenByName(
                 ScreenNames::PAYMENT_OPTION_INFO, std::make_shared<PaymentOptionInfoScreenParams>(21));
         },
            "Buy", game::core::ResourcesData(std::vector{0, 50})},
    };
    for (const auto& [open, button, price] : purchases) {
        open();
        pause();
        auto expected = game::core::ResourcesData(balance());
        tapTwice(button);
        run(0.5);
        expected.subtraction(price);
        for (const int id : {1, 2, 8}) // What all of them cost. A spin may bring some of it.
            EXPECT_GE(balance()[size_t(id) - 1], expected.amount(id)) << button;
        ASSERT_TRUE(runUntil([&] { return isTouchable(); }));
    }
}

/// Nobody knows yet that the line is dead: what is bought waits behind the command that finds it out.
TEST_F(ShopTest, WhoBuysOnADeadLineBuysOnce) {
    const auto rubies = [&] { return server->findPlayer(user.userId())->balance[1]; };
    server->findPlayer(user.userId())->balance.assign(10, 1'000);
    screens.openScreenByName(ScreenNames::PAYMENT_OPTION_INFO, std::make_shared<PaymentOptionInfoScreenParams>(21));
    ASSERT_TRUE(runToScreen(ScreenNames::PAYMENT_OPTION_INFO));
    bool isPinged = false;
    server->on<proto::main::ping, proto::common::EmptyResponse>([&](auto&, const auto&, auto&) { isPinged = true; });
    server->misbehave<proto::main::ping>({.times = 1, .delayMilliseconds = 600'000});
    ASSERT_TRUE(runUntil([&] { return isPinged; }));
    tap("Buy");
    EXPECT_TRUE(runUntil([&] { return rubies() < 1'000; }, 30));
    if (isTouchable())
        tap("Buy");
    run(5);
    EXPECT_EQ(rubies(), 950);
}

TEST_F(ShopTest, TheStoreAsksAndOnlyWhoPaysGetsDiamonds) {
    ASSERT_TRUE(openShop("bank", "runies"));
    pause();
    takePicture("shop_bank");
    const int diamonds = user.resources().diamonds();
    provoke("Purchase failed");
    for (const char* answer : {"Let it fail", "", "Pay"}) {
        ASSERT_TRUE(runUntil([&] { return isShown("250 rubies"); }));
        tap("80 rubies");
        ASSERT_TRUE(runToScreen(ScreenNames::PAYMENT_OPTION_INFO));
        pause();
        takePicture("shop_offer");
        tap("Buy");
        ASSERT_TRUE(runToText("Let it fail"));
        pause();
        takePicture("shop_store");
        EXPECT_TRUE(isShown("0.99 USD"));
        if (*answer)
            tap(answer);
        else
            press(platform::Key::BACK);
        run(3);
        EXPECT_EQ(user.resources().diamonds(), diamonds + (std::string(answer) == "Pay" ? 80 : 0));
    }
}

TEST_F(ShopTest, WhoHasPaidSeesThatItWasHeardAndGetsItHoweverBadTheLine) {
    webHost.misbehave(sandbox::web::WebHost::RECEIPTS, {.times = 1, .delayMilliseconds = 3'000, .status = 500});
    ASSERT_TRUE(openShop("bank", "runies"));
    const int diamonds = user.resources().diamonds();
    tap("80 rubies");
    tap("Buy");
    tap("Pay");
    run(1.5);
    EXPECT_TRUE(game::core::Core::game().inputLocks().state().isWaitingShown);
    const auto receipts = [&] { return webHost.requests(sandbox::web::WebHost::RECEIPTS).size(); };
    EXPECT_TRUE(runUntil([&] { return receipts() == 2; })) << "the first answer was lost";
    run(30);
    EXPECT_EQ(receipts(), 2u);
    EXPECT_EQ(user.resources().diamonds(), diamonds + 80);
}

TEST_F(ShopTest, WhoHasPaidReadsForWhatAndHowMuch) {
    constexpr int PAID = 47, PREMIUM = 51;
    const auto foreign = std::make_shared<proto::Dictionary>(*game::dic().dictionary());
    const auto thanks =
        std::make_shared<proto::main::dictionaryData::EventTemplate>(*foreign->eventTemplates.find(PAID));
    thanks->set_description("$(payment_option_title)$ for $(price)$");
    foreign->eventTemplates = {{PAID}, {thanks}};
    game::dic().setDictionary(foreign, "en");
    sandbox::game::announce(*server, *server->findPlayer(user.userId()), {.typeId = PAID, .numbers = {PREMIUM}});
    ASSERT_TRUE(runToScreen(ScreenNames::EVENT_PAYMENT_SUCCESS));
    pause();
    EXPECT_TRUE(isShown("Premium for 7 days for 2.99 USD")) << shownText();
}

TEST_F(ShopTest, AChestThatWasPaidForIsOpenedRightAfter) {
    ASSERT_TRUE(openShop("bank", "chests"));
    tap("Golden chest");
    tap("Buy");
    tap("Pay");
    ASSERT_TRUE(runToScreen(ScreenNames::EVENT_PAYMENT_SUCCESS));
    tap("Continue");
    EXPECT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
}

TEST_F(ShopTest, WhoHasPaidForPremiumIsThankedAtOnceAndHasAllHisDays) {
    ASSERT_TRUE(openShop("subscriptions"));
    tap("Harvest");
    ASSERT_TRUE(runToText("This much each day"));
    pause();
    takePicture("harvest");
    press(platform::Key::BACK);
    ASSERT_TRUE(runToScreen(ScreenNames::SHOP));
    tap("Premium");
    tap("2.99 USD");
    tap("Pay");
    ASSERT_TRUE(runToText("Premium is yours")) << shownText();
    tap("Continue");
    EXPECT_TRUE(runToText("Ends in 7 days")) << shownText();
    takePicture("premium_paid");
}

TEST_F(ShopTest, AnOfferThatWaitsForItsPicturesIsShownAsItIsByThen) {
    webHost.misbehave("/static/assets/", {.delayMilliseconds = 5'000});
    for (const char* option : {"43", "42", "41"}) { // One group.
        offer(option);
        pause();
    }
    ASSERT_TRUE(runUntil(isWindowOpen, 30));
    pause();
    takePicture("offers_late");
    EXPECT_EQ(tests::findViews<game::ui::PersonalOptionInGroup>(display->stage()).size(), 3u);
}

TEST_F(ShopTest, PricesThatComeLateAppearOnOpenTiles) {
    stop();
    const auto store = platform::create<SlowStore>();
    platform::StoreService::install(store);
    start();
    ASSERT_TRUE(runToHome());
    ASSERT_TRUE(openShop("bank", "runies"));
    EXPECT_FALSE(isShown("77.00 USD"));
    store->answer();
    pause();
    EXPECT_TRUE(isShown("77.00 USD")) << shownText();
    takePicture("shop_with_late_prices");
}

TEST_F(ShopTest, APaidSpinOnABreakingLineIsPaidOnce) {
    auto& player = *server->findPlayer(user.userId());
    player.dailyGifts.freeSpins = 0;
    SlotsManager::getInstance().checkTime();
    ASSERT_TRUE(openShop("slots"));
    server->misbehave<proto::daily::useSlotMachine>({.times = 1, .cutAfter = 2});
    tap("Spin");
    ASSERT_TRUE(runUntil([&] { return SlotsManager::getInstance().wheelSpinningNow(); }));
    ASSERT_TRUE(runUntil([&] { return !SlotsManager::getInstance().wheelSpinningNow() && isTouchable(); }));
    run(2);
    EXPECT_EQ(user.resources().resourcesRaw(), player.balance);
}

TEST_F(ShopTest, AFreeSpinThatIsDueButNotThereIsAskedForNowAndThen) {
    int asked = 0;
    server->on<proto::daily::checkTime>([&](auto&, const auto&, auto& answer) {
        ++asked;
        answer.set_next_backtimer(0);
    });
    SlotsManager::getInstance().checkTime();
    ASSERT_TRUE(openShop("slots"));
    run(30);
    EXPECT_GT(asked, 2);
    EXPECT_LT(asked, 7);
}

TEST_F(ShopTest, AnotherShelfShowsItsBeginningHoweverFastTheLastOneRan) {
    ASSERT_TRUE(openShop("bank", "misc"));
    pause();
    const auto* strip = tests::findView<game::ui::TilesStrip>(display->stage());
    ASSERT_TRUE(strip->needScrolling());
    drag({1500, 500}, {700, 500});
    EXPECT_LT(strip->scrollOffset(), 0);
    tests::findView<game::screens::ShopBankView>(display->stage())->setTabByName("chests");
    ASSERT_TRUE(runUntil([&] { return strip->visible() && isTouchable(); }));
    run(2);
    EXPECT_GE(strip->scrollOffset(), 0);
}

TEST_F(ShopTest, WhoHasTakenTodaysGiftIsNotLedToItAgain) {
    auto& slots = SlotsManager::getInstance();
    ASSERT_TRUE(openShop("chests"));
    server->orders().at("gift").second("now");
    slots.checkTime();
    ASSERT_TRUE(runUntil([&] { return slots.hasDailyReward(); }));
    slots.giveDailyReward();
    ASSERT_TRUE(runUntil([&] { return !slots.hasDailyReward(); }));
    ASSERT_TRUE(runToText("The day's gift")) << shownText();
    run(1);
    takePicture("gift_of_the_day");
    tap("Continue");
    ASSERT_TRUE(runToScreen(ScreenNames::SHOP));
    press(platform::Key::BACK);
    ASSERT_TRUE(runToScreen(ScreenNames::MAIN));
    run(3);
    EXPECT_EQ(screens.currentScreenName(), ScreenNames::MAIN);
}

TEST_F(ShopTest, AVideoAtTheSlotMachineIsPaidThere) {
    webHost.setAdvertsListener([this](const auto& fields) { sandbox::game::rewardVideo(*server, fields); });
    ASSERT_TRUE(openShop("slots"));
    const int spins = SlotsManager::getInstance().slotMachineTicketCount();
    tap("Watch");
    ASSERT_TRUE(runUntil([&] { return screens.currentScreenName() == ScreenNames::EVENT_REWARDED_VIDEO; }));
    ASSERT_TRUE(runUntil([&] { return SlotsManager::getInstance().slotMachineTicketCount() == spins + 1; }));
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }));
}

TEST_F(ShopTest, WheelsShowWhatWasDrawnAlsoToWhoLeavesAndComesBack) {
    ASSERT_TRUE(openShop("slots"));
    auto& slots = SlotsManager::getInstance();
    tap("Spin");
    ASSERT_TRUE(runUntil([&] { return slots.wheelSpinningNow(); }));
    EXPECT_FALSE(isTouchable());
    EXPECT_TRUE(runUntil([&] { return !slots.wheelSpinningNow() && isTouchable(); }));

    tap("Spin");
    ASSERT_TRUE(runUntil([&] { return slots.wheelSpinningNow(); }));
    gameHost->cutLines();
    ASSERT_TRUE(openShop("chests")); // An announcement may take the player away.
    EXPECT_FALSE(slots.wheelSpinningNow());

    ASSERT_TRUE(goHome()); // What was drawn may be a chest.
    ASSERT_TRUE(openShop("slots"));
    pause();
    const int diamonds = user.resources().diamonds();
    server->orders().at("jackpot").second("next");
    tap("Spin");
    pause();
    takePicture("shop_spin");
    EXPECT_TRUE(runUntil([&] { return !slots.wheelSpinningNow() && isTouchable(); }));
    pause();
    takePicture("shop_jackpot");
    EXPECT_GE(user.resources().diamonds(), diamonds + 500);

    provoke("RequestError");
    server->misbehave<proto::daily::useSlotMachine>({.times = 1, .errorCode = -5, .delayMilliseconds = 2'000});
    tap("Spin");
    run(1.5);
    EXPECT_TRUE(game::core::Core::game().inputLocks().state().isWaitingShown);
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }));
    tap("Spin");
    EXPECT_TRUE(runUntil([&] { return slots.wheelSpinningNow(); }));
}

TEST_F(ShopTest, AnOfferGoesWithItsTimeWhereverItIsShown) {
    const auto icons = [this] { return tests::findViews<game::screens::PersonalOptionButton>(display->stage()); };
    for (const std::vector<const char*>& optionIds : {std::vector{"41", "42"}, {"45"}}) {
        for (const char* id : optionIds)
            offer(id);
        ASSERT_TRUE(runUntil(isWindowOpen)) << optionIds[0];
        pause();
        ASSERT_EQ(icons().size(), 1u);
        server->misbehave<proto::services::getPersonalOptions>({.times = 1, .delayMilliseconds = 10'000});
        run(60);
        EXPECT_FALSE(isWindowOpen()) << optionIds[0];
        EXPECT_TRUE(icons().empty()) << "however late the server tells what else there is";
        run(10);
    }
}

TEST_F(ShopTest, AFingerOnTheButtonBuysNothingThatIsOver) {
    const auto before = server->findPlayer(user.userId())->balance;
    offer("46");
    ASSERT_TRUE(runToScreen(ScreenNames::PAYMENT_OPTION_INFO));
    pause();
    for (const auto type : {platform::PointerEvent::DOWN, platform::PointerEvent::UP}) {
        finger(type, {1450, 970});
        runUntil([&] { return screens.currentScreenName() == ScreenNames::MAIN; });
    }
    EXPECT_TRUE(runToScreen(ScreenNames::MAIN));
    pause();
    EXPECT_FALSE(isWindowOpen()) << shownText();
    EXPECT_EQ(server->findPlayer(user.userId())->balance, before);
}

/// It opens by itself, with "Buy" where "Continue" and PLAY are.
TEST_F(ShopTest, WhoTapsOnBuysNoOfferThatHeHasNotRead) {
    const auto rubies = [&] { return server->findPlayer(user.userId())->balance[1]; };
    const int before = rubies();
    offer("46");
    ASSERT_TRUE(runToScreen(ScreenNames::PAYMENT_OPTION_INFO));
    touch(1450, 970);
    run(2);
    EXPECT_EQ(rubies(), before);
    touch(1450, 970);
    EXPECT_TRUE(runUntil([&] { return rubies() == before - 25; }));
}

TEST_F(ShopTest, WhoBuysAMomentTooLateIsToldSo) {
    offer("46");
    ASSERT_TRUE(runToScreen(ScreenNames::PAYMENT_OPTION_INFO));
    run(2);
    server->findPlayer(user.userId())->personalOffers.clear();
    tap("Buy");
    EXPECT_TRUE(runToText("This offer has ended")) << shownText();
    pause();
    takePicture("offer_over");
    press(platform::Key::BACK);
    EXPECT_TRUE(runToScreen(ScreenNames::MAIN));
}

TEST_F(ShopTest, WhatIsPaidWhileTheOfferEndsIsDelivered) {
    const int diamonds = user.resources().diamonds();
    offer("41");
    ASSERT_TRUE(runUntil(isWindowOpen));
    pause();
    tap(860, 600);
    tap("Buy");
    ASSERT_TRUE(runToText("Let it fail"));
    run(70);
    tap("Pay");
    EXPECT_TRUE(runToText("Thank you")) << shownText();
    EXPECT_EQ(user.resources().diamonds(), diamonds + 200);
}

TEST_F(ShopTest, SubscriptionsHaveTheirNamesInTheLanguageOfNow) {
    ASSERT_TRUE(openShop("subscriptions"));
    EXPECT_TRUE(isShown("Premium"));
    game::dic().chooseLocale("ru");
    EXPECT_TRUE(runToText("Премиум")) << shownText();
    game::dic().chooseLocale("en"); // The next test reads English.
    EXPECT_TRUE(runToText("Premium")) << shownText();
}

TEST_F(ShopTest, OffersForOnePlayerAreTouchedAsAWhole) {
    const auto show = [&](const std::vector<const char*>& optionIds, const char* picture) {
        for (const char* id : optionIds)
            offer(id);
        ASSERT_TRUE(runUntil(isWindowOpen)) << shownText();
        pause();
        takePicture(picture);
        tap(860, 600);
        ASSERT_TRUE(runToScreen(ScreenNames::PAYMENT_OPTION_INFO));
        pause();
        takePicture(std::string(picture) + "_info");
    };
    show({"41", "42", "43"}, "offer_group");
    screens.closeScreenByName(ScreenNames::PAYMENT_OPTION_INFO);
    ASSERT_TRUE(runToScreen(ScreenNames::MAIN));
    show({"45"}, "offer_surprise");
    tap("30");
    ASSERT_TRUE(runToText("Thank you")) << shownText();
    pause();
    takePicture("offer_thanks");
    press(platform::Key::BACK);
    ASSERT_TRUE(openShop("subscriptions"));
    tap("Premium");
    ASSERT_TRUE(runUntil(isWindowOpen));
    pause();
    takePicture("premium");
}

} // namespace
