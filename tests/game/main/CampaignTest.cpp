#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/PveManager.h"
#include "game/core/Core.h"
#include "game/core/ScreenNames.h"
#include "game/managers/ScreenManager.h"
#include "game/screens/combat/PveMapNode.h"
#include "proto/combat.pb.h"
#include "tests/game/main/DuelClient.h"

using game::combat::Combat;
using game::combat::PveManager;
using game::core::ScreenNames;
using game::managers::ScreenManager;
namespace combat = proto::combat;

class CampaignTest : public tests::DuelClient {
protected:
    static constexpr double ANYWHERE_X = 860, ANYWHERE_Y = 900;

    bool runToScreen(const std::string& name, double mostSeconds = 60) {
        return runUntil([&] { return screen() == name && isTouchable(); }, mostSeconds);
    }
    void win() {
        ASSERT_TRUE(runUntil(isInGame)) << screen();
        run(2);
        game::combat::CheaterManager::getInstance().requestAdminCombatAction(
            combat::adminCombatAction::request::ActionType::WIN);
        ASSERT_TRUE(runToScreen(ScreenNames::PVE_RESULTS)) << screen();
        run(3);
    }
    /// Taps until what is said before the combat is over.
    void listen() {
        for (int taps = 0; !isInGame() && taps < 10; ++taps) {
            tap(ANYWHERE_X, ANYWHERE_Y);
            run(1);
        }
    }
};

TEST_F(CampaignTest, aNewPlayerIsTaughtAndThenMeetsOthers) {
    server->teachNewPlayers();
    start();
    ASSERT_TRUE(runToText("Touch to begin")) << shownText();
    run(1);
    takePicture("intro");
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_DIALOGUE)) << screen();
    run(3);
    takePicture("dialogue_left");
    press(platform::Key::BACK);
    EXPECT_EQ(screen(), ScreenNames::PVE_DIALOGUE) << "there is nothing to go back to yet";
    tap(ANYWHERE_X, ANYWHERE_Y);
    run(1);
    takePicture("dialogue_right");
    listen();
    ASSERT_TRUE(runUntil(isInGame));
    run(4);
    takePicture("first_combat");
    win();
    takePicture("first_victory");
    EXPECT_FALSE(game::core::Core::userState().isInIntro());

    for (int id = 2; id < 4; ++id) { // The victory leads on by itself.
        tap(ANYWHERE_X, ANYWHERE_Y);
        run(1);
        listen();
        win();
    }
    tap(ANYWHERE_X, ANYWHERE_Y);
    run(1);
    listen();
    win(); // The fourth leads to the map.
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_MAP)) << screen();
    run(0.6);
    takePicture("map_passed");
    run(1);
    takePicture("map_opens");
    run(3);
    takePicture("map");

    tap(1580, 940); // The last one.
    ASSERT_TRUE(runToText("The gate", 5));
    run(1);
    takePicture("node_info");
    tap("Fight");
    ASSERT_TRUE(runToScreen(ScreenNames::PVE_DIALOGUE));
    run(1);
    listen();
    win();
    takePicture("last_victory");
    tap(ANYWHERE_X, ANYWHERE_Y);
    ASSERT_TRUE(runToText("The arena is open", 5));
    run(1);
    takePicture("message");
    press(platform::Key::BACK);
    ASSERT_TRUE(runToText("The training is over", 5));
    run(1);
    takePicture("training_over");
    tap("To the arena");
    ASSERT_TRUE(runToScreen(ScreenNames::OPEN_CHEST)) << screen() << ": the last one had a chest";
    press(platform::Key::BACK);
    EXPECT_TRUE(runToHome()) << screen();
    EXPECT_TRUE(PveManager::getInstance().isCombatCompleted(5));
}
