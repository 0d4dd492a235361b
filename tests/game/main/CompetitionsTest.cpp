#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/screens/tournament/PlacesList.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "proto/combat.pb.h"
#include "proto/rating.pb.h"
#include "proto/tournaments.pb.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/world/World.h"
#include "tests/game/main/ClientTest.h"
#include "tests/game/main/FindViews.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"
#include "toolkit/popup/PopupOrganizer.h"

using game::combat::Combat;
using game::combat::CombatState;
using game::managers::UserManager;
using game::navigation::ScreenManager;
using toolkit::PopupOrganizer;

/// The race and the tournament, for a player to whom both are open.
class CompetitionsTest : public tests::ClientTest {
protected:
    void begin(int width = 1720, int height = 1080) {
        start(width, height);
        ASSERT_TRUE(runToHome()) << shownText();
        pause(); // Until the loading screen has gone.
        sandbox::game::Ledger::Rewards experience;
        experience.Add()->set_reward_id(proto::common::reward::Id::RESOURCES);
        experience[0].mutable_params()->Resize(proto::common::Resources::EXPERIENCE, 0);
        experience[0].set_params(proto::common::Resources::EXPERIENCE - 1, 500);
        sandbox::game::Ledger(*server, player()).give(experience);
        const auto isCelebrating = [&] { return !player().announcements.empty() || PopupOrganizer::hasOpenObjects(); };
        EXPECT_TRUE(runUntil([&] { // Each new level, one after the other.
            closeWindows();
            return !isCelebrating() && isTouchable();
        }));
        pause();
    }
    sandbox::game::Player& player() { return *server->findPlayer(UserManager::getInstance().userId()); }
    void order(const std::string& name, const std::string& wish) {
        server->orders().at(name).second(wish);
        pause();
    }
    void open(const std::string& name) {
        ASSERT_TRUE(ScreenManager::getInstance().openScreenByName(name));
        ASSERT_TRUE(runToScreen(name)) << shownText();
        pause();
    }
};

TEST_F(CompetitionsTest, theTournamentLeadsWhoIsNotTrainedToHisTraining) {
    constexpr int JOY = 2;
    begin();
    { sandbox::game::Ledger(*server, player()).setTrigger(sandbox::game::Trigger::UNTRAINED + JOY, 1); }
    player().cultId = JOY;
    game::core::Core::reinit(); // He comes back as Joy.
    pause();
    ASSERT_TRUE(goHome());
    open("tournament");
    takePicture("tournament_untrained");
    tap("Train first");
    EXPECT_TRUE(runUntil([] { return screen() == "user"; }));
}

TEST_F(CompetitionsTest, theRaceIsFollowedAndPaid) {
    begin();
    open("miniRatings");
    EXPECT_TRUE(isShown("Fight in the arena to take part"));
    takePicture("race_without");

    server->world().race.countDuel(player(), true);
    player().race.points = -1; // The last of all, below what the list shows at first.
    ScreenManager::getInstance().closeScreenByName("miniRatings");
    pause();
    open("miniRatings");
    EXPECT_TRUE(isShown(player().nick));
    takePicture("race");
    player().race.points = 10'000; // Nobody catches him any more.
    game::managers::RatingManager::getInstance().updateMiniRatings();
    pause();
    EXPECT_TRUE(isShown("10000")) << "the list follows him to the top";
    open("miniRatingsProgress");
    takePicture("race_progress");
    tap(860, 540);
    pause();
    EXPECT_EQ(screen(), "miniRatings");

    order("race", "end");
    ASSERT_TRUE(runToScreen("miniRatingsRewards")) << shownText();
    pause();
    takePicture("race_rewards");
    EXPECT_TRUE(isShown("10000"));
    tap(860, 540);
    pause();
    EXPECT_TRUE(isShown("The next race begins in")) << shownText();
}

TEST_F(CompetitionsTest, aRaceThatCouldNotBePaidIsPaidLater) {
    provoke("RequestError");
    begin();
    server->world().race.countDuel(player(), true);
    player().race.points = 10'000;
    server->misbehave<proto::rating::takeMiniRatingReward>({.times = 1, .errorCode = -1});
    game::managers::RatingManager::getInstance().updateMiniRatings();
    order("race", "end");
    const auto isPaid = [&] { return screen() == "miniRatingsRewards" && isTouchable(); };
    ASSERT_TRUE(runToText("RequestError", 60)) << shownText();
    closeWindows();
    EXPECT_FALSE(runUntil(isPaid, 200)) << "one window after the other";
    EXPECT_TRUE(runUntil(isPaid, 200)) << shownText();
    EXPECT_TRUE(isShown("10000"));
}

TEST_F(CompetitionsTest, theTournamentIsLookedAtAndEntered) {
    begin();
    open("tournament");
    takePicture("tournament_top");
    for (const char* tab : {"Rewards", "Rules", "Shop"}) {
        tap(tab);
        pause();
        takePicture(std::string("tournament_") + tab);
    }
    tap("Players");
    pause();
    const int diamonds = UserManager::getInstance().resources().diamonds();
    tap("Fight");
    ASSERT_TRUE(runUntil([&] { return screen() == "combat"; })) << shownText();
    EXPECT_LT(UserManager::getInstance().resources().diamonds(), diamonds);
    EXPECT_TRUE(player().tournament.isIn);

    ASSERT_TRUE(runUntil(Combat::isInGame));
    game::combat::CheaterManager::getInstance().requestAdminCombatAction(
        proto::combat::adminCombatAction::request::ActionType::LOSE);
    ASSERT_TRUE(runToScreen("combatResults")) << shownText();
    tap(860, 540);
    EXPECT_TRUE(runUntil([&] { return screen() != "combatResults"; }));
    EXPECT_NE(screen(), "miniRatingsProgress") << "his place in a race in which he has none";
}

TEST_F(CompetitionsTest, whoComesBackFromHisLastTryReadsWhatTheNextOneCosts) {
    begin();
    player().tournament.isIn = true;
    open("tournament");
    const auto price = [&] {
        return tests::findView<game::ui::GreenPriceButton>(display->stage())->resourcePrice().diamonds();
    };
    EXPECT_EQ(price(), 0);
    open("medals");
    player().tournament.isIn = false;
    server->misbehave<proto::tournaments::getUserTournamentInfo>({.times = 1, .delayMilliseconds = 2'000});
    goBack();
    ASSERT_TRUE(runToScreen("tournament")) << shownText();
    EXPECT_GT(price(), 0) << "he pays it with his next touch";
}

TEST_F(CompetitionsTest, anotherLanguageReachesWhatIsOpen) {
    begin(2340, 1080);
    server->world().race.countDuel(player(), true);
    const std::map<std::string, std::string> words{
        {"rating", "Лига прибоя"}, {"miniRatings", "Закончится через"}, {"tournament", "Турнир приливов"}};
    for (const auto& [name, russian] : words) {
        game::dic().chooseLocale("en");
        pause();
        open(name);
        game::dic().chooseLocale("ru");
        EXPECT_TRUE(runToText(russian)) << shownText();
        pause();
        takePicture(name + "_phone_ru");
    }
    tap("Награды");
    pause();
    takePicture("tournament_rewards_phone_ru");
    game::dic().chooseLocale("en"); // The next test reads English.
    pause();
}

TEST_F(CompetitionsTest, whoLooksAtOthersInTheRaceIsLeftThere) {
    begin();
    order("race", "quick");
    run(30);
    server->world().race.countDuel(player(), true);
    player().race.points = 13; // Below what the list shows at first, and others overtake him.
    open("miniRatings");
    const auto* places = tests::findView<game::screens::PlacesList>(display->stage());
    const auto* list = tests::findView<toolkit::VerticalScrollableGroup>(*places);
    for (int i = 0; i < 30 && list->scrollOffset() < 0; ++i) {
        drag({500, 350}, {500, 900});
        run(0.5);
    }
    const int place = game::managers::RatingManager::getInstance().findPlayerMiniRatingPlace();
    run(25);
    EXPECT_NE(game::managers::RatingManager::getInstance().findPlayerMiniRatingPlace(), place);
    EXPECT_EQ(list->scrollOffset(), 0) << "he is still reading about the best";
}
