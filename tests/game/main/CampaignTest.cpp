#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/PveManager.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/screens/user/SmallAvatarButton.h"
#include "game/ui/buttons/PlayButton.h"
#include "platform/audio/Audio.h"
#include "proto/combat.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/DuelClient.h"
#include "toolkit/popup/PopupOrganizer.h"

using game::combat::Combat;
using game::combat::PveManager;
using game::navigation::ScreenManager;
using game::navigation::ScreenNames;
namespace combat = proto::combat;

class CampaignTest : public tests::DuelClient {
protected:
    static constexpr double ANYWHERE_X = 860, ANYWHERE_Y = 900;
    static constexpr double PLAY_X = 1580, PLAY_Y = 940;

    void win() {
        ASSERT_TRUE(runUntil(isInGame)) << screen();
        game::combat::CheaterManager::getInstance().requestAdminCombatAction(
            combat::adminCombatAction::request::ActionType::WIN);
        ASSERT_TRUE(runToScreen(ScreenNames::PVE_RESULTS)) << screen();
        run(2);
    }
    /// Comes back as somebody who has won these.
    void restartAfter(const std::vector<int>& wonCombats) {
        player().wonCombats = wonCombats;
        stop();
        start();
        ASSERT_TRUE(runToHome()) << screen();
        run(1);
    }
    sandbox::game::Player& player() { return *server->findPlayer(game::managers::UserManager::getInstance().userId()); }
    /// Taps until what is said before the combat is over.
    void listen() {
        for (int taps = 0; !isInGame() && taps < 10; ++taps) {
            tap(ANYWHERE_X, ANYWHERE_Y);
            pause();
        }
    }
    /// The next combat, by the map's own button.
    void fight(const std::string& name) {
        tap(PLAY_X, PLAY_Y);
        ASSERT_TRUE(runToText(name)) << shownText();
        run(0.5);
        takePicture("node_info");
        tap("Fight");
        pause();
        if (screen() == ScreenNames::PVE_DIALOGUE)
            listen();
    }
};

TEST_F(CampaignTest, aNewPlayerIsTaughtAndThenMeetsOthers) {
    server->teachNewPlayers();
    webHost.misbehave("/static/assets/common/map.coast", {.delayMilliseconds = 9'000});
    start();
    ASSERT_TRUE(runToText("Touch to begin")) << shownText();
    run(1);
    const auto locks = game::core::Core::game().inputLocks().state();
    EXPECT_FALSE(locks.isTouchable) << "the map is still on its way";
    EXPECT_FALSE(locks.isWaitingShown) << "nothing turns over what is to be read";
    takePicture("intro");
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_DIALOGUE)) << screen();
    run(3);
    takePicture("dialogue_left");
    press(platform::Key::BACK);
    EXPECT_EQ(screen(), ScreenNames::PVE_DIALOGUE) << "there is nothing to go back to yet";
    tap(ANYWHERE_X, ANYWHERE_Y);
    pause();
    takePicture("dialogue_right");
    server->misbehave<combat::putPveRequest>({.times = 1, .delayMilliseconds = 3'000});
    tap(ANYWHERE_X, ANYWHERE_Y);
    pause();
    tap(ANYWHERE_X, ANYWHERE_Y);
    EXPECT_TRUE(runUntil([] { return game::core::Core::game().inputLocks().state().isWaitingShown; }, 3))
        << "the last tap was heard";
    ASSERT_TRUE(runUntil(isInGame)) << screen();
    ScreenManager::getInstance().openScreenByName(ScreenNames::SETTINGS);
    ASSERT_TRUE(runToScreen(ScreenNames::SETTINGS)) << screen();
    run(20);
    press(platform::Key::BACK);
    EXPECT_TRUE(runToText("Touch to continue")) << "a hint waits for who is on another screen";
    win();
    takePicture("first_victory");
    EXPECT_FALSE(game::core::Core::userState().isInIntro());

    // The next ones are much alike: the server believes that they are won.
    restartAfter({1, 2, 3}); // At home: nobody is taught twice.
    ScreenManager::getInstance().openScreenByName(ScreenNames::PVE_MAP);
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_MAP));
    tap(PLAY_X, PLAY_Y);
    ASSERT_TRUE(runToText("The bridge"));
    game::dic().chooseLocale("ru");
    EXPECT_TRUE(runToText("Мост")) << "what waits there is told in another language, too: " << shownText();
    game::dic().chooseLocale("en");
    ASSERT_TRUE(runToText("The bridge"));
    press(platform::Key::BACK);
    fight("The bridge");
    win();
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_MAP)) << screen();
    run(0.6);
    takePicture("map_passed");
    pause();
    takePicture("map_opens");
    pause();

    server->loseEvents(combat::ModId::MODULE_ID, combat::EventIds::COMBAT_STARTED, 1);
    gameHost->setLine({}); // The duel is there before what was said has left the screen.
    fight("The gate");
    EXPECT_TRUE(runToScreen(ScreenNames::COMBAT)) << "nobody tells that it begins, and he is on " << screen();
    win();
    takePicture("last_victory");
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runToText("The gatekeeper bows and steps aside"));
    press(platform::Key::BACK);
    ASSERT_TRUE(runToText("The training is over"));
    pause();
    takePicture("training_over");
    EXPECT_FALSE(isShown("Level 2")) << "one after the other";
    tap("Home");
    EXPECT_TRUE(runUntil([] { return screen() != ScreenNames::PVE_MAP; }));
    EXPECT_TRUE(runUntil([this] { return toolkit::PopupOrganizer::hasOpenObjects() && isShown("Level 2"); }));
    EXPECT_TRUE(PveManager::getInstance().isCombatCompleted(5));
}

TEST_F(CampaignTest, aNewPlayerWhoseLineBreaksAtOnceIsGreetedAnew) {
    server->teachNewPlayers();
    start();
    ASSERT_TRUE(runUntil(toolkit::PopupOrganizer::hasWindows)) << shownText();
    run(0.5); // Nothing is to be read yet.
    game::core::Core::reinit();
    ASSERT_TRUE(runToText("Touch to begin")) << shownText();
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_DIALOGUE)) << screen();
    run(3);
    EXPECT_FALSE(toolkit::PopupOrganizer::hasWindows()) << "one stays black over the whole game";
}

TEST_F(CampaignTest, aDuelRightAfterADuelHasMusic) {
    using platform::Recording;
    start();
    ASSERT_TRUE(runToHome());
    player().wonCombats = {1, 2};
    PveManager::getInstance().startPveCombat(3); // Before the next one nobody says anything.
    win();
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runUntil(isInGame)) << screen();
    run(4);
    std::vector<int16_t> heard(10 * Recording::RATE * Recording::CHANNELS);
    platform::Audio::current().mixer()->mix(heard.data(), heard.size() / Recording::CHANNELS);
    const auto isSound = [](int16_t sample) { return sample != 0; };
    EXPECT_TRUE(std::any_of(heard.end() - Recording::RATE, heard.end(), isSound)) << "all effects have died away";
}

TEST_F(CampaignTest, theRoadGoesOnForWhomNobodyTellsThatHeHasWon) {
    provoke("Error while downloading file");
    start();
    ASSERT_TRUE(runToHome());
    restartAfter({1});
    PveManager::getInstance().startPveCombat(2);
    ASSERT_TRUE(runUntil(isInGame)) << screen();
    game::combat::CheaterManager::getInstance().requestAdminCombatAction(
        combat::adminCombatAction::request::ActionType::WIN);
    run(0.3);
    missNews(12);
    EXPECT_TRUE(runUntil([this] { return screen() != ScreenNames::COMBAT; }, 15));
    EXPECT_TRUE(PveManager::getInstance().isCombatCompleted(2));
}

TEST_F(CampaignTest, aNewAvatarTrainsWhereTheRoadGoesOn) {
    constexpr int JOY = 2, MILL = 6;
    start();
    ASSERT_TRUE(runToHome());
    restartAfter({1, 2, 3, 4, 5});
    for (const int card : {121, 122, 123, 124, 125})
        sandbox::game::Ledger(*server, player()).giveItem(card);
    ASSERT_TRUE(runToText("One win on the map")) << shownText();
    run(2);
    takePicture("new_avatar");
    attendToNews();
    constexpr const char* NEW_LOOK_OF_JOY = "63";
    server->orders().at("announce").second(NEW_LOOK_OF_JOY);
    ASSERT_TRUE(runToText("Put on"));
    EXPECT_TRUE(isShown("One win on the map")) << "or whoever puts it on wonders where the arena is";
    run(2);
    takePicture("new_look");
    attendToNews();

    const auto openPageOfJoy = [this] {
        tapView(*tests::findViews<game::ui::PlayButton>(display->stage()).at(0));
        ASSERT_TRUE(runToScreen(ScreenNames::USER)) << screen();
        tapView(*tests::findViews<game::screens::SmallAvatarButton>(display->stage()).at(JOY - 1));
        run(1);
    };
    const auto trainingButtons = [this] { return tests::findViews<game::ui::TutorialButton>(display->stage()); };
    openPageOfJoy();
    takePicture("joy_untrained");
    ASSERT_EQ(trainingButtons().size(), 1U);
    tapView(*trainingButtons()[0]);
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_MAP)) << screen();
    run(1);
    takePicture("map_goes_on");
    fight("The mill");
    win();
    EXPECT_EQ(player().cultId, JOY) << "whose page it was";
    bool isTold = false; // Where he is by then: on a slow line he may still be looking at what he has won.
    const auto isToldNow = [&] { return isTold = isTold || isShown("may enter the arena"); };
    ASSERT_TRUE(runUntil([&] {
        isToldNow();
        closeWindows();
        if (screen() != ScreenNames::PVE_MAP && isTouchable())
            touch(1450, 970); // Results go on with a tap anywhere, what is told with one on its button.
        return screen() == ScreenNames::PVE_MAP && isTouchable();
    })) << screen();
    run(3);
    takePicture("grove_opens");
    EXPECT_TRUE(PveManager::getInstance().isCombatCompleted(MILL));
    press(platform::Key::BACK);
    ASSERT_TRUE(runUntil([&] { // A new level is celebrated first.
        closeWindows();
        return isToldNow();
    })) << shownText();
    run(2);
    takePicture("joy_trained");
    attendToNews();
    openPageOfJoy();
    EXPECT_TRUE(trainingButtons().empty());
}

/// The server says yes, and then there is none: it was restarted, or all was over while the line was broken.
TEST_F(CampaignTest, aCombatThatNeverComesLocksNobodyIntoItsDialogue) {
    server->teachNewPlayers();
    start();
    ASSERT_TRUE(runToText("Touch to begin")) << shownText();
    run(1);
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_DIALOGUE)) << screen();
    server->misbehave<combat::putPveRequest>({.times = 1, .errorCode = 0});
    tap("Skip");
    EXPECT_TRUE(runUntil([] { return Combat::getState().currentStateId() == game::combat::CombatState::OUT; }, 15));
    tap("Skip");
    EXPECT_TRUE(runUntil(isInGame, 15)) << screen();
}

TEST_F(CampaignTest, whoHasLostSightOfHisDuelIsLedBackToIt) {
    start();
    ASSERT_TRUE(runToHome());
    player().wonCombats = {1, 2};
    server->misbehave<combat::getGameInfo>({.times = 1, .errorCode = -1});
    PveManager::getInstance().startPveCombat(3);
    ASSERT_TRUE(runUntil([] { return screen() == ScreenNames::COMBAT; }));
    ASSERT_TRUE(runUntil([] { return screen() == ScreenNames::MAIN; }));
    pause();
    PveManager::getInstance().startPveCombat(3);
    EXPECT_TRUE(runUntil(isInGame, 15)) << "the server won't begin another one: " << shownText();
}

TEST_F(CampaignTest, whoseDuelIsDeniedWhileItsScreenComesDoesNotStayThere) {
    start();
    ASSERT_TRUE(runToHome());
    pause();
    setLine("home"); // The answer is there before the screen.
    player().wonCombats = {1, 2};
    server->misbehave<combat::getGameInfo>({.errorCode = -1});
    for (const char* which : {"begun", "going on"}) {
        PveManager::getInstance().startPveCombat(3);
        EXPECT_TRUE(runUntil([] { return screen() == ScreenNames::COMBAT; })) << which;
        EXPECT_TRUE(runUntil([] { return screen() == ScreenNames::MAIN; }, 5)) << "he stands before nothing: " << which;
    }
}
