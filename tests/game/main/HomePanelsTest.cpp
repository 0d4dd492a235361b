#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/TimerChestsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/screens/main/PersonalOptionButton.h"
#include "game/ui/header/ResourceCounter.h"
#include "game/ui/offers/PersonalOptionPictureBuyWindow.h"
#include "proto/common.pb.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/items.pb.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"
#include "tests/game/main/DuelClient.h"
#include "toolkit/popup/PopupOrganizer.h"

using game::managers::DailyQuestsManager;
using game::managers::ItemsManager;
using game::managers::TimerChestsManager;
using game::managers::UserManager;
using game::navigation::ScreenManager;
using game::navigation::ScreenNames;

/// What the home screen shows of what waits for the player.
class HomePanelsTest : public tests::ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause(); // Until the loading screen has gone.
    }
    void give(const std::string& chest) { server->orders().at("chest").second(chest); }
};

TEST_F(HomePanelsTest, oneChestAfterTheOtherOpensWithTime) {
    give("504");
    ASSERT_TRUE(runToText("Unlock"));
    pause();
    tap("Unlock");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
    pause();
    tap("Unlock");
    ASSERT_TRUE(runUntil([] { return TimerChestsManager::getInstance().isUnlockingAnyChest(); }));
    give("505");
    ASSERT_TRUE(goHome()); // Cards that another client of this process was still to show may come first.
    run(3.3);
    EXPECT_TRUE(isShown("Speed up"));
    EXPECT_TRUE(isShown("Open now"));
    EXPECT_FALSE(isShown("Unlock"));
    takePicture("home_chests_unlocking");
    run(3600);
    EXPECT_FALSE(isShown("Speed up"));
    run(2.5);
    takePicture("home_chests_opened");
}

/// On a slow line a chest still says "Unlock" when he is back at home, and he taps it again.
TEST_F(HomePanelsTest, aChestWhoseTimeHasBegunIsNotPaidUnread) {
    give("504");
    ASSERT_TRUE(runToText("Unlock"));
    pause();
    server->misbehave<proto::items::getUnlockableContainersInfo>({.times = 1, .delayMilliseconds = 2'000});
    const int diamonds = UserManager::getInstance().resources().diamonds();
    for (const bool isTimeRunning : {false, true}) {
        tap("Unlock");
        ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
        ASSERT_TRUE(runUntil([&] { return TimerChestsManager::getInstance().isUnlockingAnyChest() == isTimeRunning; }));
        tap("Unlock");
        EXPECT_TRUE(runToScreen(ScreenNames::MAIN)) << shownText();
    }
    EXPECT_EQ(UserManager::getInstance().resources().diamonds(), diamonds);
    EXPECT_TRUE(isShown("Speed up")) << shownText();
}

TEST_F(HomePanelsTest, chestsInTheBagTakeTurns) {
    EXPECT_TRUE(isShown("Watch")) << "who has no chest can have a video";
    const auto chests = [] { return ItemsManager::getInstance().chests().size(); };
    for (const char* chest : {"501", "503"}) {
        give(chest);
        ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
        ASSERT_TRUE(goHome()) << chest << shownText(); // Not now.
    }
    ASSERT_EQ(chests(), 2);
    pause();
    EXPECT_FALSE(isShown("Watch"));
    takePicture("home_chest_offer");
    for (size_t left = 2; left > 0; --left) {
        tap("Open the chest");
        ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST));
        for (int taps = 0; ScreenManager::getInstance().currentScreenName() == ScreenNames::OPEN_CHEST && taps < 90;
             ++taps) {
            tap(440, 480);
            run(0.3);
        }
        ASSERT_TRUE(goHome()); // New cards are looked at.
        EXPECT_EQ(chests(), left - 1);
        pause();
    }
    EXPECT_FALSE(isShown("Open the chest"));
    webHost.setAdvertsListener([this](const auto& fields) { sandbox::game::rewardVideo(*server, fields); });
    const int diamonds = UserManager::getInstance().resources().diamonds();
    tap("Watch");
    ASSERT_TRUE(runToScreen(ScreenNames::EVENT_REWARDED_VIDEO));
    EXPECT_TRUE(runUntil([&] { return UserManager::getInstance().resources().diamonds() == diamonds + 1; }));
}

TEST_F(HomePanelsTest, anAmountThatNobodySellsSaysWhatItIsGoodFor) {
    constexpr int MARKS = proto::common::Resources::MARKS;
    const auto counter =
        dynamic_cast<display::Container&>(*display->stage().childAt(0)).add<game::ui::ResourceCounter>(MARKS);
    counter->setPosition(800, 400);
    run(0.1);
    tap(850, 440);
    run(0.5);
    EXPECT_TRUE(isShown(game::dic().getResource(MARKS)->description())) << shownText();
    counter->removeFromParent(true);
}

TEST_F(HomePanelsTest, anOfferOfTheMomentCanBeLookedAtAgain) {
    server->orders().at("offer").second("46");
    ASSERT_TRUE(runToText("The wanderer's bag"));
    pause();
    takePicture("offer_bag");
    press(platform::Key::BACK);
    ASSERT_TRUE(runToScreen(ScreenNames::MAIN));
    pause();
    takePicture("home_offer");
    const auto* button = tests::findView<game::screens::PersonalOptionButton>(display->stage());
    ASSERT_TRUE(button);
    const auto place = button->bounds(&display->stage());
    tap(place.x + place.width / 2, place.y + place.height / 2);
    EXPECT_TRUE(runToText("The wanderer's bag"));
}

TEST_F(HomePanelsTest, anOfferThatNobodyAskedForHoldsNobodyUp) {
    const auto isOffering = [] { return toolkit::PopupOrganizer::hasOpenObjects(); };
    webHost.misbehave("/static/assets/en/offer.", {.delayMilliseconds = 6'000});
    server->orders().at("offer").second("45");
    for (int i = 0; i < 30; ++i, run(0.1))
        EXPECT_TRUE(isTouchable());
    ScreenManager::getInstance().openScreenByName(ScreenNames::SETTINGS);
    ASSERT_TRUE(runToScreen(ScreenNames::SETTINGS));
    run(6);
    EXPECT_FALSE(isOffering()) << "the player is elsewhere";
    press(platform::Key::BACK);
    EXPECT_TRUE(runUntil(isOffering));
    pause();
    takePicture("offer_picture");
}

TEST_F(HomePanelsTest, anOfferGoesWithItsTimeAlsoInTheNextSession) {
    provoke();
    const auto isOffering = [&] {
        return tests::findView<game::ui::PersonalOptionPictureBuyWindow>(display->stage()) != nullptr;
    };
    webHost.misbehave("/static/assets/en/offer.", {.delayMilliseconds = 6'000});
    server->orders().at("offer").second("45");
    run(2);
    ScreenManager::getInstance().openScreenByName(ScreenNames::SETTINGS);
    run(8); // Its window is ready now, and he is not at home.
    game::core::Core::reinit();
    ASSERT_TRUE(runUntil(isOffering));
    EXPECT_TRUE(runUntil([&] { return !isOffering(); })) << "it is over";
}

TEST_F(HomePanelsTest, whoComesHomeDoesNotWaitForWhatIsKnown) {
    server->misbehave<proto::daily::getDailyQuestsAndTimer>({.delayMilliseconds = 5'000});
    ScreenManager::getInstance().openScreenByName(ScreenNames::SETTINGS);
    ASSERT_TRUE(runToScreen(ScreenNames::SETTINGS));
    press(platform::Key::BACK);
    pause();
    EXPECT_TRUE(isTouchable());
    EXPECT_TRUE(isShown("100 coins")) << shownText();
}

TEST_F(HomePanelsTest, aQuestIsDoneAndPaid) {
    auto& quests = DailyQuestsManager::getInstance();
    ASSERT_FALSE(quests.dailyQuests().empty());
    takePicture("home_quests");
    const int questId = quests.dailyQuests()[0].quest_id();
    const auto& aim = game::dic().getDailyQuest(questId)->quest_conditions(0);
    {
        auto& player = *server->findPlayer(UserManager::getInstance().userId());
        sandbox::game::Ledger(*server, player).addToTrigger(aim.trigger_id(), aim.lower_bound());
    }
    ASSERT_TRUE(runToText(game::getText("daily.quest.get.reward.button")));
    run(1.5);
    takePicture("home_quest_done");
    const size_t count = quests.dailyQuests().size();
    const int coins = UserManager::getInstance().resources().coins();
    server->misbehave<proto::daily::finishDailyQuest>({.times = 1, .delayMilliseconds = 2'000});
    tapTwice(game::getText("daily.quest.get.reward.button"));
    EXPECT_TRUE(runUntil([] { return game::core::Core::game().inputLocks().state().isWaitingShown; }));
    ASSERT_TRUE(runToScreen(ScreenNames::EVENT_WITH_REWARDS));
    pause();
    takePicture("home_quest_reward");
    EXPECT_EQ(quests.dailyQuests().size(), count - 1);
    EXPECT_TRUE(runUntil([&] { return UserManager::getInstance().resources().coins() == coins + 100; }));
    EXPECT_TRUE(goHome());
}

/// Servers of others may bring its reward without an announcement.
TEST_F(HomePanelsTest, aQuestThatIsPaidWithoutAWordHoldsNobodyUp) {
    server->on<proto::daily::finishDailyQuest>([](auto& call, const auto& request, auto& answer) {
        std::erase_if(call.player.quests, [&](const auto& quest) { return quest.id == request.quest_id(); });
        answer.set_error_code(0);
        sandbox::game::Ledger::Rewards coins;
        coins.Add()->set_reward_id(proto::common::reward::Id::RESOURCES);
        coins[0].add_params(100);
        sandbox::game::Ledger(call.server, call.player).give(coins);
    });
    server->orders().at("quests").second("done");
    const int coins = UserManager::getInstance().resources().coins();
    tap(game::getText("daily.quest.get.reward.button"));
    ASSERT_TRUE(runUntil([&] { return UserManager::getInstance().resources().coins() == coins + 100; }));
    EXPECT_TRUE(runUntil([this] { return isTouchable(); }, 0.5));
}
