#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/PVPManager.h"
#include "game/core/Core.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/ui/buttons/PlayButton.h"
#include "proto/combat.pb.h"
#include "proto/tournaments.pb.h"
#include "tests/game/main/DuelClient.h"
#include "toolkit/popup/PopupOrganizer.h"

using game::combat::Combat;
using game::combat::CombatState;
using game::managers::RatingManager;
using game::navigation::ScreenManager;
namespace combat = proto::combat;

/// The way from the home screen into a duel, with something that happens on it.
class ArenaTest : public tests::DuelClient {
protected:
    static constexpr int MODULE = combat::ModId::MODULE_ID;

    static CombatState::Id state() { return Combat::getState().currentStateId(); }
    void order(const std::string& name, const std::string& wish) { server->orders().at(name).second(wish); }

    void pressPlay() {
        const auto* play = tests::findView<game::ui::PlayButton>(display->stage());
        ASSERT_TRUE(play) << screen();
        const auto place = play->bounds(&display->stage());
        tap(place.x + place.width / 2, place.y + place.height / 2);
    }
    void search() {
        pressPlay();
        ASSERT_TRUE(runToScreen("user")) << screen();
        pressPlay();
    }
    void win() {
        ASSERT_TRUE(runUntil(isInGame)) << screen();
        game::combat::CheaterManager::getInstance().requestAdminCombatAction(
            combat::adminCombatAction::request::ActionType::WIN);
    }
    /// With nothing but what a player has. Duels are given up: how they end is another matter.
    bool comeHome() {
        for (int tries = 0; tries < 60; ++tries) {
            if (runToHome(0) && !toolkit::PopupOrganizer::hasOpenObjects() && state() == CombatState::OUT)
                return true;
            if (isInGame())
                game::combat::CheaterManager::getInstance().requestAdminCombatAction(
                    combat::adminCombatAction::request::ActionType::LOSE);
            else if (screen() == "combatResults" || screen() == "rating")
                tap(860, 540);
            press(platform::Key::BACK);
            pause();
        }
        return false;
    }
};

TEST_F(ArenaTest, aGuardianWaitsWhereALeagueEnds) {
    start();
    ASSERT_TRUE(runToHome());
    order("rating", std::to_string(wished("RATING", 480))); // 980, 1280 and 1480 for the others.
    run(1);
    attendToNews();
    ScreenManager::getInstance().openScreenByName("rating");
    ASSERT_TRUE(runToText("Guardian")) << shownText();
    run(2);
    takePicture("guardian_marked");
    ASSERT_TRUE(goHome());
    enterArena();
    run(4);
    takePicture("guardian_duel");
    EXPECT_TRUE(isShown("Guardian of")) << shownText();
    win();
    run(6);
    takePicture("guardian_beaten");
    leaveResult();
}

TEST_F(ArenaTest, whoWantsToGiveUpTheSearchWhenItEndsIsInTheDuel) {
    start();
    ASSERT_TRUE(runToHome());
    search();
    ASSERT_TRUE(runToScreen("pvpMatcher")) << screen();
    finger(platform::PointerEvent::DOWN, ARROW);
    ASSERT_TRUE(runUntil(isInGame)) << screen();
    finger(platform::PointerEvent::UP, ARROW);
    run(5);
    EXPECT_EQ(screen(), "combat") << "he is in the duel without seeing it";
    win();
    ASSERT_TRUE(runToScreen("combatResults")) << screen();
    leaveResult();
}

TEST_F(ArenaTest, whoOpensTheSettingsDuringASearchCanLeaveThem) {
    start();
    ASSERT_TRUE(runToHome());
    search();
    ASSERT_TRUE(runUntil([&] { return screen() == "pvpMatcher" && isTouchable(); })) << screen();
    tap(1660, 50); // The gear.
    ASSERT_TRUE(runUntil([&] { return screen() == "settings" && isTouchable(); })) << screen();
    ASSERT_TRUE(runUntil([] { return state() == CombatState::PREPARING; }));
    EXPECT_TRUE(isShown("Settings")) << shownText();
    press(platform::Key::BACK);
    run(0.5);
    EXPECT_EQ(screen(), "pvpMatcher");
}

TEST_F(ArenaTest, whoTurnsBackBeforeTheSearchHasBegunLooksForNobody) {
    start();
    ASSERT_TRUE(runToHome());
    search();
    game::core::Core::game().inputLocks().releaseAll(); // As whenever an answer fails.
    touch(ARROW.x, ARROW.y);
    run(2);
    EXPECT_EQ(screen(), "main");
    EXPECT_EQ(state(), CombatState::OUT) << "nothing would come before him by itself any more";
}

/// The second time nobody has told him of an opponent.
TEST_F(ArenaTest, whoIsNotLetIntoHisDuelAtOnceIsLedBackToIt) {
    start();
    ASSERT_TRUE(runToHome());
    for (const int untold : {0, 1}) {
        SCOPED_TRACE(untold);
        attendToNews();
        server->loseEvents(MODULE, combat::EventIds::PVP_OPPONENT_FOUND, untold);
        server->misbehave<combat::getGameInfo>({.times = 1, .errorCode = -1});
        search();
        ASSERT_TRUE(runUntil([] { return screen() == "combat"; })) << screen();
        EXPECT_TRUE(runUntil([] { return isInGame(); }, 15)) << "he would lose it unseen";
        win();
        ASSERT_TRUE(runToScreen("combatResults")) << screen();
        leaveResult();
    }
}

TEST_F(ArenaTest, whoIsRefusedForAWhileIsAtHomeUntilHisDuelCanBeSeen) {
    start();
    ASSERT_TRUE(runToHome());
    attendToNews();
    server->misbehave<combat::getGameInfo>({.errorCode = -1});
    search();
    ASSERT_TRUE(runUntil([] { return screen() == "combat"; }));
    ASSERT_TRUE(runUntil([] { return screen() == "main"; }));
    EXPECT_FALSE(runUntil([] { return screen() != "main"; }, 20)) << "he is led back and forth";
    server->behave();
    EXPECT_TRUE(runUntil([] { return isInGame(); }, 15)) << "he would lose it unseen";
}

/// "AlreadyInTournament", he reads.
TEST_F(ArenaTest, whoEntersTheTournamentAgainWhileHisDuelIsRefusedIsLedToItAllTheSame) {
    provoke("AlreadyInTournament");
    start();
    ASSERT_TRUE(runToHome());
    attendToNews();
    server->findPlayer(game::managers::UserManager::getInstance().userId())->balance.assign(6, 10'000);
    server->misbehave<combat::getGameInfo>({.times = 1, .errorCode = -1});
    auto& manager = game::combat::PVPManager::getInstance();
    manager.startTournamentCombat();
    ASSERT_TRUE(runUntil([] { return screen() == "combat"; })) << screen();
    ASSERT_TRUE(runUntil([] { return screen() == "main"; })) << screen();
    run(1);
    manager.startTournamentCombat();
    EXPECT_TRUE(runUntil([] { return isInGame(); }, 20)) << "he would lose it unseen";
}

TEST_F(ArenaTest, whoIsRefusedByTheTournamentAndTriesAgainIsNotThrownOut) {
    provoke("RequestError");
    start();
    ASSERT_TRUE(runToHome());
    attendToNews();
    server->findPlayer(game::managers::UserManager::getInstance().userId())->balance.assign(6, 10'000);
    server->misbehave<proto::tournaments::putTournamentRequest>({.times = 1, .errorCode = -1});
    gameHost->setLine({.leastDelay = 1'600, .mostDelay = 1'600});
    auto& manager = game::combat::PVPManager::getInstance();
    manager.startTournamentCombat();
    ASSERT_TRUE(runUntil([] { return state() == CombatState::REQUEST; }));
    ASSERT_TRUE(runUntil([] { return state() == CombatState::OUT; }));
    manager.startTournamentCombat();
    ASSERT_TRUE(runUntil([] { return state() == CombatState::MATCHING; }));
    EXPECT_FALSE(runUntil([] { return state() < CombatState::MATCHING; }, 4)) << "his second search has ended";
}

/// He has heard nothing of it, and the program that he begins anew neither.
TEST_F(ArenaTest, whoAsksForHisDuelAndIsRefusedOnceIsLedToItAllTheSame) {
    start();
    ASSERT_TRUE(runToHome());
    setLine("home"); // The answer is there before the screen.
    attendToNews();
    for (const int event : {combat::EventIds::PVP_OPPONENT_FOUND, combat::EventIds::COMBAT_STARTED})
        server->loseEvents(MODULE, event, 1);
    server->misbehave<combat::getGameInfo>({.times = 1, .errorCode = -1});
    search();
    EXPECT_TRUE(runUntil([] { return isInGame(); })) << "he would lose it unseen: " << screen();
    stop();
    server->misbehave<combat::getGameInfo>({.times = 1, .errorCode = -1});
    start();
    EXPECT_TRUE(runUntil([] { return isInGame(); })) << "he would lose it unseen: " << screen();
}

TEST_F(ArenaTest, theHelpIsClosedWhenTheDuelEnds) {
    start();
    ASSERT_TRUE(runToHome());
    enterArena();
    run(6);
    tap(50, 50); // The question mark.
    ASSERT_TRUE(runUntil(toolkit::PopupOrganizer::hasOpenObjects)) << screen();
    win();
    ASSERT_TRUE(runToScreen("combatResults")) << screen();
    run(1);
    EXPECT_FALSE(toolkit::PopupOrganizer::hasOpenObjects());
    leaveResult();
}

TEST_F(ArenaTest, whoseSessionEndsWhileTheLadderComesIsAtHomeInTheNext) {
    start();
    ASSERT_TRUE(runToHome());
    enterArena();
    win();
    ASSERT_TRUE(runToScreen("combatResults")) << screen();
    pause();
    closeWindows();
    tap(860, 540);
    ASSERT_TRUE(runUntil([] { return screen() == "rating"; })) << screen();
    game::core::Core::reinit();
    run(1);
    EXPECT_TRUE(runToHome(30)) << screen();
}

TEST_F(ArenaTest, whoComesBackToADuelThatIsOverSeesItsResult) {
    provoke("avatar.");
    start();
    ASSERT_TRUE(runToHome());
    pause();
    webHost.misbehave("/static/assets/animations/avatar.", {.isSilent = true}); // Who has no figure yet falls at once.
    enterArena();
    tap(1660, 50); // The gear, while the coin is in the air and all else waits for it.
    ASSERT_TRUE(runToScreen("settings")) << screen();
    win();
    run(1);
    tap(ARROW.x, ARROW.y);
    ASSERT_TRUE(runToText("Your rewards")) << screen() << " " << shownText();
    leaveResult();
}

TEST_F(ArenaTest, hintsThatNeverComeDisturbNoDuel) {
    server->misbehave<combat::getMatchmakingHints>({.isIgnored = true});
    start();
    ASSERT_TRUE(runToHome());
    enterArena();
    run(40);
    EXPECT_TRUE(isInGame());
    win();
    ASSERT_TRUE(runToScreen("combatResults")) << screen();
    leaveResult();
}

/// What may happen on the way; each to a player who asks, who searches, who has an opponent, who is in the duel, and
/// who waits for its result.
class ArenaTroubleTest : public ArenaTest, public testing::WithParamInterface<const char*> {
protected:
    void happen() {
        const std::string what = GetParam();
        if (what == "BackKey") {
            press(platform::Key::BACK);
        } else if (what == "LostLine") {
            gameHost->cutLines();
        } else if (what == "ServerStops") {
            stopServer();
            run(3);
            startServer();
        } else {
            stop();
            start();
            ASSERT_TRUE(runUntil([&] { return game::core::Core::exists() && isTouchable() && !screen().empty(); }));
        }
    }
};

TEST_P(ArenaTroubleTest, neverLeavesThePlayerStuck) {
    start();
    ASSERT_TRUE(runToHome());
    pause();
    for (const auto wished :
        {CombatState::REQUEST, CombatState::MATCHING, CombatState::PREPARING, CombatState::GAME, CombatState::RESULT}) {
        SCOPED_TRACE(wished);
        search();
        if (wished == CombatState::RESULT)
            win();
        ASSERT_TRUE(runUntil([&] { return state() >= wished; })) << screen(); // On some lines it is soon over.
        happen();
        pause();
        ASSERT_TRUE(comeHome()) << screen() << " " << state() << "\n" << shownText();
    }
}

INSTANTIATE_TEST_SUITE_P(Troubles, ArenaTroubleTest,
    testing::Values("BackKey", "LostLine", "ServerStops", "KilledProgram"),
    [](const auto& each) { return std::string(each.param); });

/// He gives his search up and begins another one, in the arena or in the tournament: what is still answered to the
/// first says nothing of the second.
class SecondSearchTest : public ArenaTest, public testing::WithParamInterface<std::tuple<bool, unsigned>> {};

TEST_P(SecondSearchTest, findsItsOpponent) {
    const auto [isInTournament, seed] = GetParam();
    start();
    ASSERT_TRUE(runToHome());
    pause();
    server->findPlayer(game::managers::UserManager::getInstance().userId())->balance.assign(6, 10'000);
    setLine("tram", seed);
    auto& manager = game::combat::PVPManager::getInstance();
    const auto search = [&] {
        isInTournament ? manager.startTournamentCombat() : manager.startArenaCombat();
        return runToScreen("pvpMatcher", 20);
    };
    ASSERT_TRUE(search()) << screen();
    press(platform::Key::BACK);
    ASSERT_TRUE(runUntil([&] { return screen() != "pvpMatcher" && isTouchable(); }));
    ASSERT_TRUE(search()) << screen();
    ASSERT_TRUE(runUntil([&] { return isInGame() || screen() != "pvpMatcher"; }));
    EXPECT_TRUE(runUntil(isInGame, 20)) << "he was looking for an opponent, and sees " << screen();
}

INSTANTIATE_TEST_SUITE_P(, SecondSearchTest, testing::Combine(testing::Bool(), testing::Range(1u, 4u)));

/// What he was in the middle of is asked at the beginning of a start, and may be over at its end.
TEST_F(ArenaTest, whoStartsAnewWhileAnOpponentIsFoundComesIntoTheDuel) {
    start();
    ASSERT_TRUE(runToHome());
    pause();
    search();
    ASSERT_TRUE(runUntil([] { return state() == CombatState::PREPARING; })) << screen();
    run(0.5);
    takePicture("search_found");
    stop();
    gameHost->setLine({.leastDelay = 350, .mostDelay = 350});
    start();
    ASSERT_TRUE(runUntil([] { return game::core::Core::exists() && isInGame(); })) << shownText();
    EXPECT_TRUE(runToScreen("combat")) << screen();
}

TEST_F(ArenaTest, whatIsToldLateOrNeverHoldsNobodyInADuel) {
    start();
    ASSERT_TRUE(runToHome());
    pause();
    for (const int searchEnded : {combat::EventIds::PVP_REQUEST_DISCARDED, combat::EventIds::PVP_REQUEST_TIMEDOUT}) {
        server->tellAll(MODULE, searchEnded);
        pause();
        EXPECT_FALSE(game::core::Core::userState().isInCombat());
    }
    server->loseEvents(MODULE, combat::EventIds::GAME_OVER, 1);
    search();
    win();
    EXPECT_TRUE(runUntil([] { return state() == CombatState::OUT; }, 90)) << "nobody tells him that it is over";
    EXPECT_TRUE(comeHome()) << screen();
}

/// Servers of others tell everything once: who was out of reach learns by himself what has become of him.
TEST_F(ArenaTest, aBrokenLineLeadsWhereItsNewsWouldHave) {
    provoke("Error while downloading file");
    start();
    ASSERT_TRUE(runToHome());
    pause();
    for (const auto missed : {CombatState::MATCHING, CombatState::PREPARING}) {
        SCOPED_TRACE(missed);
        attendToNews();
        search();
        ASSERT_TRUE(runUntil([&] { return state() == missed; }));
        missNews(12);
        EXPECT_TRUE(runUntil([this] { return isInGame() && screen() == "combat" && isTouchable(); }, 15)) << screen();
        win();
        ASSERT_TRUE(runToScreen("combatResults")) << screen();
        leaveResult();
    }
    attendToNews();
    order("search", "discarded");
    search();
    ASSERT_TRUE(runUntil([] { return state() == CombatState::MATCHING; }));
    missNews(12);
    ASSERT_TRUE(runToText("Nobody wants to fight right now", 15)) << shownText();
    tap("Back");
    ASSERT_TRUE(goHome()) << screen();
    server->behave();

    search();
    win();
    run(0.3);
    missNews(12);
    EXPECT_TRUE(runUntil([] { return state() == CombatState::OUT; }, 15)) << "nobody stays in a duel that is gone";
    attendToNews();
}

TEST_F(ArenaTest, aVictoryShowsWhatItBroughtAndWhatNot) {
    start();
    ASSERT_TRUE(runToHome());
    pause();
    for (int i = 0; i < 4; ++i)
        order("chest", "504");
    search();
    win();
    ASSERT_TRUE(runToText("No free place for a chest")) << shownText();
    run(2);
    takePicture("victory");
    EXPECT_FALSE(toolkit::PopupOrganizer::hasOpenObjects()) << shownText();

    const std::string rating = std::to_string(RatingManager::getInstance().userRating());
    EXPECT_NE(rating, "0");
    tap(860, 540);
    ASSERT_TRUE(runUntil([] { return screen() == "rating"; }));
    EXPECT_TRUE(runToText("\n" + rating + "\n")) << shownText();
    EXPECT_TRUE(comeHome()) << screen();
    EXPECT_TRUE(isShown("\n" + rating + "/")) << shownText();
}

TEST_F(ArenaTest, amongTheBestTheLadderGoesOnFromThePlaceThatThePlayerKnows) {
    start();
    ASSERT_TRUE(runToHome());
    pause();
    order("rating", "2500");
    pause();
    attendToNews(); // A new league is celebrated.
    auto& ratings = RatingManager::getInstance();
    ratings.getOwnerRating();
    ASSERT_TRUE(runUntil([&] { return ratings.userTopPlace() != 0; }));
    const int place = ratings.userTopPlace();
    search();
    win();
    ASSERT_TRUE(runToScreen("combatResults")) << screen();
    EXPECT_EQ(ratings.lastUserTopPlace(), place);
}

TEST_F(ArenaTest, aSearchThatEndsWithoutADuelLeadsHome) {
    using Errors = combat::putPvpRequest::Errors;
    provoke("RequestError");
    start();
    ASSERT_TRUE(runToHome());
    pause();
    for (const int code : {int(Errors::ALREADY_IN_COMBAT), int(Errors::RESTRICTIONS_NOT_SATISFIED), -201, -401}) {
        SCOPED_TRACE(code);
        server->misbehave<combat::putPvpRequest>({.times = 1, .errorCode = code});
        search();
        EXPECT_TRUE(runUntil([&] { return state() == CombatState::REQUEST; }));
        EXPECT_TRUE(runUntil([&] { return state() == CombatState::OUT; }));
        pause();
        ASSERT_TRUE(comeHome()) << screen() << "\n" << shownText();
    }
    server->misbehave<combat::discardPvpRequest>(
        {.times = 1, .errorCode = combat::discardPvpRequest::Errors::REQUEST_NOT_FOUND});
    order("search", "discarded");
    server->misbehave<combat::putPvpRequest>({.times = 1, .delayMilliseconds = 3'000});
    search();
    run(2);
    EXPECT_TRUE(isShown("Looking for an opponent")) << "before the server has heard of it";
    EXPECT_TRUE(runUntil([&] { return state() == CombatState::MATCHING; }));
    press(platform::Key::BACK);
    ASSERT_TRUE(comeHome()) << screen() << "\n" << shownText();
    for (const char* end : {"nobody", "discarded"}) {
        SCOPED_TRACE(end);
        order("search", end);
        search();
        EXPECT_TRUE(runUntil([&] { return state() == CombatState::MATCHING; }));
        run(0.8);
        takePicture(std::string("search_") + end);
        ASSERT_TRUE(runToText("Nobody wants to fight right now")) << shownText();
        takePicture(std::string("search_over_") + end);
        tap("Back");
        ASSERT_TRUE(comeHome()) << screen() << "\n" << shownText();
    }
}
