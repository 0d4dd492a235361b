#include "game/dictionary/DictionariesManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/UserManager.h"
#include "proto/main.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/ClientTest.h"

using game::managers::MedalsManager;
using game::managers::UserManager;
using sandbox::game::Ledger;
using sandbox::game::Trigger;

class MedalsTest : public tests::ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause(); // Until the loading screen has gone.
    }
    sandbox::game::Player& player() { return *server->findPlayer(UserManager::getInstance().userId()); }
};

TEST_F(MedalsTest, aRewardIsTakenAndTheNextStepShown) {
    { Ledger(*server, player()).setTrigger(Trigger::DUELS, 30); }
    pause();
    EXPECT_TRUE(MedalsManager::getInstance().hasMedalRewardsIndicator().haveChanges());
    tap("Medals");
    ASSERT_TRUE(runToText("Medals fully earned: 0/5"));
    pause();
    takePicture("medals");
    const int diamonds = UserManager::getInstance().resources().diamonds();

    server->misbehave<proto::main::takeMedalReward>({.times = 1, .errorCode = -1});
    tap("Take");
    pause();
    EXPECT_TRUE(isTouchable());
    EXPECT_EQ(UserManager::getInstance().resources().diamonds(), diamonds);

    for (const int reward : {10, 20}) { // Both levels were reached; each is taken by itself.
        const int before = UserManager::getInstance().resources().diamonds();
        tap("Take");
        ASSERT_TRUE(runToText("Your medal's reward")) << shownText();
        pause();
        takePicture("medal_reward");
        tap("Continue");
        pause();
        EXPECT_EQ(UserManager::getInstance().resources().diamonds(), before + reward);
    }
    EXPECT_TRUE(isShown("30/100"));
    EXPECT_FALSE(MedalsManager::getInstance().hasMedalRewardsIndicator().haveChanges());
    takePicture("medals_taken");
}

TEST_F(MedalsTest, aRewardOfWhichNothingIsHeardLeavesThePlayerFree) {
    { Ledger(*server, player()).setTrigger(Trigger::DUELS, 30); }
    pause();
    tap("Medals");
    ASSERT_TRUE(runToText("Medals fully earned: 0/5"));
    pause();
    server->loseEvents(proto::main::ModId::MODULE_ID, proto::main::EventIds::MEDAL_STATE_CHANGED, 1);
    tap("Take");
    tap("Continue");
    game::dic().chooseLocale("ru");
    EXPECT_TRUE(runToText("Дуэлянт"));
}

TEST_F(MedalsTest, aRunOfWinsIsWorthMoreEachTime) {
    { Ledger(*server, player()).setTrigger(Trigger::WINS_IN_ROW, 2); }
    pause();
    tap("Wins in a row: 2");
    ASSERT_TRUE(runToText("80"));
    pause();
    takePicture("streak");
}
