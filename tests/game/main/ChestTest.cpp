#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/TimerChestsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/cards/Card3D.h"
#include "game/ui/header/Header.h"
#include "proto/Dictionary.h"
#include "proto/auth.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"
#include "tests/game/main/DuelClient.h"

#include <filesystem>

using game::managers::ItemsManager;
using game::managers::TimerChestsManager;
using game::navigation::ScreenManager;
using game::navigation::ScreenNames;
namespace items = proto::items;

class ChestTest : public tests::ClientTest {
protected:
    static constexpr double NEXT_X = 1450, NEXT_Y = 970;
    static constexpr double CHEST_X = 440, CHEST_Y = 480;

    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause(); // Until the loading screen has gone.
    }
    void give(const std::string& chest) { server->orders().at("chest").second(chest); }
    static bool isScreen(const std::string& name) { return ScreenManager::getInstance().currentScreenName() == name; }
    /// What the client believes to be in the bag is what the server has written down.
    void expectBagsToBeEqual() {
        std::map<int, int> owned;
        for (const auto& item : server->findPlayer(game::managers::UserManager::getInstance().userId())->items)
            owned[item.artikulId] += item.count;
        EXPECT_EQ(ItemsManager::getInstance().getAllItemsQuantities(), owned);
    }
    /// As the screen says it; 0 while it says nothing.
    int cardsLeft() const {
        constexpr std::string_view LABEL = "Still to come: ";
        const std::string text = shownText();
        const size_t place = text.find(LABEL);
        return place == std::string::npos ? 0 : std::atoi(text.c_str() + place + LABEL.size());
    }
    /// As fast as one likes.
    void leaveOpenChest() {
        for (int taps = 0; isScreen(ScreenNames::OPEN_CHEST) && taps < 30; ++taps) {
            tap(CHEST_X, CHEST_Y);
            run(0.1);
        }
    }
    void openTimerChest() {
        const auto& chest = TimerChestsManager::getInstance().timerChests().at(0);
        ScreenManager::getInstance().openScreenByName(ScreenNames::OPEN_CHEST,
            std::make_shared<game::navigation::OpenChestScreenParams>(chest->itemData(), chest));
        ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
        pause();
    }
};

TEST_F(ChestTest, aNewChestIsOpenedCardByCard) {
    give("502");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    takePicture("chest_closed");
    EXPECT_TRUE(isShown("Silver chest"));

    tap(CHEST_X, CHEST_Y);
    run(0.7);
    takePicture("chest_opening");
    ASSERT_TRUE(runToText("Next"));
    run(2);
    takePicture("chest_card");
    const int before = cardsLeft();
    EXPECT_GE(before, 4);
    // The next one lies below it and stays there, whatever happens beside it.
    const auto* next = tests::findView<game::ui::Card3D>(display->stage());
    const double place = next->localToGlobal({0, 0}).x;
    tap(NEXT_X, NEXT_Y);
    for (int i = 0; i < 12; ++i, run(0.05)) {
        EXPECT_NEAR(next->parent()->localToGlobal({0, 0}).x, place, 1);
        if (i == 4)
            takePicture("chest_card_leaves");
    }
    takePicture("chest_card_turns");
    EXPECT_EQ(cardsLeft(), before - 1);
    leaveOpenChest();
    EXPECT_TRUE(goHome()); // New cards are looked at.
    expectBagsToBeEqual();
}

TEST_F(ChestTest, theNeededCardIsPromisedUntilTheDaysFirstChestIsOpen) {
    const auto isPromised = [this] { return shownText().find("Today's first chest") != std::string::npos; };
    give("501");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    takePicture("chest_first_of_day");
    EXPECT_TRUE(isPromised());
    tap(CHEST_X, CHEST_Y);
    ASSERT_TRUE(runToText("Next"));
    leaveOpenChest();
    ASSERT_TRUE(goHome());

    give("501");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    EXPECT_FALSE(isPromised());
}

TEST_F(ChestTest, whoNeedsNoCardIsPromisedNone) {
    constexpr int PLENTY = 1000;
    stop();
    for (auto& [id, player] : server->players()) {
        player.items.clear();
        for (const auto& cult : server->dictionary()->cults.all())
            for (const int card : server->dictionary()->artikulGroups.find(cult->artikul_group_id())->artikul_ids())
                player.items.push_back({.id = card, .artikulId = card, .count = PLENTY});
    }
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    pause();
    give("501");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    EXPECT_TRUE(isShown("Wooden chest")) << shownText();
    EXPECT_EQ(shownText().find("Today's first chest"), std::string::npos);
}

TEST_F(ChestTest, theHeaderTellsOfCoinsWhenTheirCardIsTurned) {
    const auto& balance = game::managers::UserManager::getInstance().resources();
    const auto shownCoins = [this] {
        const auto counters = tests::findViews<game::ui::HeaderCounter>(display->stage());
        const auto coins = std::ranges::find(counters, 1, [](const auto* counter) { return counter->resourceId(); });
        return coins == counters.end() ? -1 : (*coins)->count();
    };
    const int before = balance.coins();
    give("502");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    tap(CHEST_X, CHEST_Y);
    ASSERT_TRUE(runToText("Next"));
    ASSERT_TRUE(runUntil([&] { return balance.coins() > before; }));
    run(2);
    for (int cards = 0; !isShown("Coins x") && cards < 10; ++cards) {
        EXPECT_EQ(shownCoins(), before);
        tap(NEXT_X, NEXT_Y);
        run(2.4);
    }
    EXPECT_EQ(shownCoins(), balance.coins());
}

TEST_F(ChestTest, whoGoesToTheShopBeforeItsCoinsAreTurnedSeesWhatHePays) {
    const auto& balance = game::managers::UserManager::getInstance().resources();
    const auto unturned = game::ui::Header::holdAmounts(1); // As the card does.
    ScreenManager::getInstance().openScreenByName(
        ScreenNames::SHOP, std::make_shared<game::navigation::ShopScreenParams>("chests"));
    ASSERT_TRUE(runToScreen(ScreenNames::SHOP));
    const int before = balance.coins();
    tap("Wooden chest");
    tap("Buy");
    ASSERT_TRUE(runUntil([&] { return balance.coins() < before; }));
    run(2);
    const auto counters = tests::findViews<game::ui::HeaderCounter>(display->stage());
    const auto coins = std::ranges::find(counters, 1, [](const auto* counter) { return counter->resourceId(); });
    ASSERT_NE(coins, counters.end());
    EXPECT_EQ((*coins)->count(), balance.coins());
}

TEST_F(ChestTest, whileItsPicturesAreOnTheirWayThePlayerSeesThatItWasHeard) {
    setLine("mobile"); // Seconds are counted here.
    pause();
    const auto isWaitingShown = [] { return game::core::Core::game().inputLocks().state().isWaitingShown; };
    webHost.misbehave("/static/assets/animations/items.open_chest", {.delayMilliseconds = 4'000});
    webHost.misbehave("/static/assets/common/card.", {.delayMilliseconds = 9'000});
    give("502");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    tap(CHEST_X, CHEST_Y);
    run(2);
    EXPECT_TRUE(isWaitingShown()) << "the chest has yet to spring open";
    ASSERT_TRUE(runUntil([&] { return !isWaitingShown(); }));
    // Chance says which card is first; an earlier test may have left its pictures in memory.
    EXPECT_TRUE(runUntil([&] { return isWaitingShown() || isShown("Next"); }, 3.5)) << "its cards have yet to come";
    EXPECT_TRUE(runToText("Next"));
    pause();
    EXPECT_FALSE(isWaitingShown());
}

TEST_F(ChestTest, itOpensAlsoWhenItsAnimationNeverComes) {
    setLine("mobile"); // Seconds are counted here.
    provoke();
    for (const bool isSilent : {false, true}) {
        webHost.misbehave("/static/assets/animations/items.open_chest", {.status = 404, .isSilent = isSilent});
        std::filesystem::remove_all(folder + "/storage/assets/animations");
        give("502");
        ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
        pause();
        tap(CHEST_X, CHEST_Y);
        EXPECT_TRUE(runToText("Next", 15)) << shownText();
        webHost.behave();
        leaveOpenChest();
        EXPECT_TRUE(goHome());
    }
}

TEST_F(ChestTest, aBreakingLineOpensItOnceHoweverOftenItIsTapped) {
    give("502");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    setLine("tram"); // There is time for a tap between the line's return and the answer.
    server->misbehave<proto::items::openContainer>({.times = 1, .cutAfter = 2});
    EXPECT_TRUE(runUntil([this] {
        touch(CHEST_X, CHEST_Y);
        return isShown("Next");
    }));
}

TEST_F(ChestTest, oneThatIsPaidMeanwhileWaitsUntilTheFirstIsEmpty) {
    give("502");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    press(platform::Key::BACK); // Not now.
    ASSERT_TRUE(runToScreen(ScreenNames::MAIN));
    pause();
    tap("Open the chest");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    tap(CHEST_X, CHEST_Y);
    ASSERT_TRUE(runUntil([this] { return cardsLeft() > 0; }));
    const int before = cardsLeft();

    give("501");
    server->orders().at("announce").second("47");
    ASSERT_TRUE(runToScreen(ScreenNames::EVENT_PAYMENT_SUCCESS));
    pause();
    tap(NEXT_X, NEXT_Y);
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    EXPECT_EQ(cardsLeft(), before);
    for (int taps = 0; !isShown("Wooden chest") && taps < 60; ++taps) {
        isScreen(ScreenNames::UPGRADE_SPELL) ? press(platform::Key::BACK) : tap(CHEST_X, CHEST_Y);
        run(0.3);
    }
    EXPECT_TRUE(isShown("Wooden chest"));
    EXPECT_TRUE(goHome());
    expectBagsToBeEqual();
}

TEST_F(ChestTest, whoGoesElsewhereWhileItIsOpenedIsFreeThereAndFindsItOpen) {
    for (const int delay : {100, 400, 9'000}) { // While the chest leaves, while the shop comes, and long after.
        SCOPED_TRACE(delay);
        give("502");
        ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
        pause();
        server->misbehave<items::openContainer>({.times = 1, .cutAfter = 2}); // The line breaks within the answer.
        server->misbehave<proto::auth::loginByDevice>({.times = 1, .delayMilliseconds = 500});
        tap(CHEST_X, CHEST_Y);
        ASSERT_TRUE(runToText("Connecting to the islands..."));
        server->misbehave<items::openContainer>({.times = 1, .delayMilliseconds = delay});
        ASSERT_TRUE(runUntil([&] { return !isShown("Connecting to the islands..."); }));
        EXPECT_FALSE(isTouchable()) << "the chest's answer is still to come";
        ScreenManager::getInstance().openScreenByName(ScreenNames::SHOP);
        ASSERT_TRUE(runToScreen(ScreenNames::SHOP));
        run(5);
        EXPECT_TRUE(isTouchable());
        press(platform::Key::BACK);
        ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
        EXPECT_TRUE(runToText("Next")) << shownText();
        leaveOpenChest();
        EXPECT_TRUE(goHome());
        expectBagsToBeEqual();
    }
}

TEST_F(ChestTest, newOnesWaitForWhoGoesElsewhere) {
    give("502");
    give("501");
    ASSERT_TRUE(runUntil([] { return ScreenManager::getInstance().isOpeningScreen(); }));
    ScreenManager::getInstance().openScreenByName(ScreenNames::MEDALS);
    EXPECT_TRUE(runToScreen(ScreenNames::MEDALS));
    press(platform::Key::BACK);
    EXPECT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
}

TEST_F(ChestTest, theStarsChooseWhatIsInTheirs) {
    give("505");
    ASSERT_TRUE(runUntil([] { return !TimerChestsManager::getInstance().timerChests().empty(); }));
    openTimerChest();
    takePicture("chest_locked");
    tap(NEXT_X, NEXT_Y); // Its countdown begins.
    ASSERT_TRUE(runToScreen(ScreenNames::MAIN));
    run(2 * 3600 + 10);

    openTimerChest();
    takePicture("chest_unlocking");
    EXPECT_TRUE(isShown("Opens in 01:59:"));
    tap(CHEST_X, CHEST_Y);
    pause();
    EXPECT_TRUE(isShown("Opens in")) << "only the button costs something";
    tap(NEXT_X, NEXT_Y);
    ASSERT_TRUE(runToText("Still to come:"));
    run(3);
    takePicture("chest_rolls");
    run(11);
    takePicture("chest_won");
    EXPECT_TRUE(isTouchable());
    EXPECT_FALSE(isShown("\n0/")) << "a card that was won is there";
    tap(NEXT_X, NEXT_Y);
    run(14);
    tap(NEXT_X, NEXT_Y);
    EXPECT_TRUE(goHome()); // A card that is new is looked at first.
    EXPECT_TRUE(TimerChestsManager::getInstance().timerChests().empty());
    expectBagsToBeEqual();
}

TEST_F(ChestTest, aRefusedChestLeavesNothingLocked) {
    provoke("RequestError");
    server->misbehave<items::openContainer>({.times = 1, .errorCode = -1});
    give("501");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    tap(CHEST_X, CHEST_Y);
    EXPECT_TRUE(goHome()); // Cards that another client of this process was still to show may come first.
    expectBagsToBeEqual();
}

TEST_F(ChestTest, aTapBeforeTheFirstCardIsThereChangesNothing) {
    give("502");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    tap(CHEST_X, CHEST_Y);
    ASSERT_TRUE(runUntil([this] { return cardsLeft() > 0; }));
    const int before = cardsLeft();
    game::core::Core::game().inputLocks().releaseAll(); // As whenever an answer fails.
    touch(CHEST_X, CHEST_Y);
    run(2);
    EXPECT_EQ(cardsLeft(), before);
}

TEST_F(ChestTest, whatItMayHoldIsToldInBothLanguages) {
    give("503");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    press(platform::Key::BACK);
    ASSERT_TRUE(goHome());
    const auto chest = ItemsManager::getInstance().chests().at(0);
    game::dictionary::DictionariesManager::getInstance().chooseLocale("ru");
    ASSERT_TRUE(runToText("Новости"));
    ScreenManager::getInstance().openScreenByName(
        ScreenNames::CHEST_INFO, std::make_shared<game::navigation::ChestInfoScreenParams>(chest));
    ASSERT_TRUE(runToScreen(ScreenNames::CHEST_INFO));
    pause();
    takePicture("chest_info_ru");
    EXPECT_TRUE(isShown("Золотой сундук"));
    tap(NEXT_X, NEXT_Y);
    EXPECT_TRUE(runToScreen(ScreenNames::MAIN));
}
