#include "game/managers/DailyQuestsManager.h"
#include "platform/Application.h"
#include "tests/game/main/DuelClient.h"

/// What a phone's day has and a desktop's has not: other networks, a pocket, a night.
class OrdinaryDayTest : public tests::DuelClient {
protected:
    void SetUp() override {
        provoke();
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause();
    }
    void changeNetworks() {
        gameHost->silenceLines();
        webHost.silenceLines();
    }
    /// Meanwhile the system has stopped us.
    void keepInPocket(int seconds) {
        platform::Application::getInstance().setActive(false);
        run(1);
        changeNetworks();
        clock->advance(seconds * 1'000);
        platform::Application::getInstance().setActive(true);
    }
};

TEST_F(OrdinaryDayTest, whoWalksOutOfTheHouseInADuelGoesOn) {
    enterArena();
    ASSERT_TRUE(runUntil([&] { return isOwnTurn() && isTouchable(); }, 90));
    run(1);
    changeNetworks();
    ASSERT_TRUE(runUntil([&] { return !isTouchable(); }, 20)) << "nobody notices";
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }, 20)) << shownText();
    EXPECT_TRUE(isInGame());
}

TEST_F(OrdinaryDayTest, whoTakesThePhoneOutOfHisPocketDoesNotWaitForADeadLine) {
    keepInPocket(600);
    ASSERT_TRUE(runUntil([&] { return !isTouchable(); }, 5)) << "nobody notices";
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }, 20)) << shownText();
}

TEST_F(OrdinaryDayTest, theMorningBringsOtherQuests) {
    auto& quests = game::managers::DailyQuestsManager::getInstance();
    const auto ids = [&] {
        std::set<int> all;
        for (const auto& quest : quests.dailyQuests())
            all.insert(quest.quest_id());
        return all;
    };
    const auto yesterdays = ids();
    keepInPocket(14 * 3'600); // It is half past twelve by the tests' clock.
    EXPECT_TRUE(runUntil([&] { return ids() != yesterdays; }, 20));
}
