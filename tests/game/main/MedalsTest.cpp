#include "game/dictionary/DictionariesManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/UserManager.h"
#include "game/screens/medals/MedalInfo.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/ClientTest.h"
#include "tests/game/main/FindViews.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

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
    ASSERT_TRUE(runUntil([this] { return isTouchable(); }, 15));
    tap("Continue");
    EXPECT_TRUE(MedalsManager::getInstance().hasMedalRewardsIndicator().haveChanges()) << "the next level's waits";
    game::dic().chooseLocale("ru");
    EXPECT_TRUE(runToText("Дуэлянт"));
}

TEST_F(MedalsTest, aRewardIsTakenAlsoWhenItsMedalScrollsAway) {
    { Ledger(*server, player()).setTrigger(Trigger::DUELS, 30); }
    pause();
    tap("Medals");
    ASSERT_TRUE(runToText("Medals fully earned: 0/5"));
    pause();
    tap("Take");
    const auto card = tests::findView<game::screens::MedalInfo>(display->stage());
    card->setNear(false);
    ASSERT_TRUE(runToText("Your medal's reward")) << shownText();
    EXPECT_TRUE(runUntil([this] { return isTouchable(); }, 3));
    card->setNear(true);
    tap("Continue");
    tap("Take"); // For the next level.
    EXPECT_TRUE(runToText("Your medal's reward"));
}

TEST_F(MedalsTest, ofHundredsOnlyThoseAreThereThatAreNear) {
    constexpr int COUNT = 500;
    const auto many = std::make_shared<proto::Dictionary>(*game::dic().dictionary());
    std::vector<int> ids;
    proto::RecordList<proto::main::dictionaryData::Medal> medals;
    for (int id = 1; id <= COUNT; ++id) {
        const auto medal = std::make_shared<proto::main::dictionaryData::Medal>(*game::dic().medals().front());
        medal->set_medal_id(id);
        medal->set_title("Medal " + std::to_string(id));
        medal->set_sort_order(id);
        ids.push_back(id);
        medals.push_back(medal);
    }
    many->medals = {ids, medals};
    game::dic().setDictionary(many, "en");
    tap("Medals");
    ASSERT_TRUE(runToText("Medal 1"));

    auto* strip = tests::findView<toolkit::HorizontalScrollableGroup>(display->stage());
    const auto& cards = tests::findView<game::screens::MedalInfo>(display->stage())->parent()->children();
    ASSERT_EQ(cards.size(), size_t(COUNT));
    for (const int seen : {1, COUNT / 2, COUNT}) {
        strip->scrollTo(double(seen) / COUNT);
        pause();
        EXPECT_TRUE(isShown("Medal " + std::to_string(seen)));
        EXPECT_EQ(missingPictures(), 0);
        const auto isThere = [](const auto& card) { return static_cast<display::Container&>(*card).childCount() > 0; };
        EXPECT_LT(std::ranges::count_if(cards, isThere), 15);
    }
}

TEST_F(MedalsTest, aRunOfWinsIsWorthMoreEachTime) {
    { Ledger(*server, player()).setTrigger(Trigger::WINS_IN_ROW, 2); }
    pause();
    tap("Wins in a row: 2");
    ASSERT_TRUE(runToText("80"));
    pause();
    takePicture("streak");
}
