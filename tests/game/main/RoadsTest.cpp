#include "game/combat/model/CheaterManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "proto/combat.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/DuelClient.h"

using game::managers::UserManager;
using game::navigation::ScreenManager;
using game::navigation::ScreenNames;
using sandbox::game::Ledger;
using sandbox::game::Trigger;

namespace {

/// The ways that everybody goes, over each line from this machine to a phone in a tram.
class RoadsTest : public tests::DuelClient, public testing::WithParamInterface<const char*> {
protected:
    static constexpr double ANYWHERE_X = 860, ANYWHERE_Y = 900;
    static constexpr double CHEST_X = 440, CHEST_Y = 480;

    void SetUp() override {
        setLine(GetParam(), 7);
        provoke("Error while downloading file"); // A tram's line breaks; what did not come is asked for again.
    }

    void playAndWin(const char* result) {
        for (int second = 0; second < 15; ++second) {
            act();
            pause();
        }
        game::combat::CheaterManager::getInstance().requestAdminCombatAction(
            proto::combat::adminCombatAction::request::ActionType::WIN);
        ASSERT_TRUE(runToScreen(result)) << screen();
    }
    void emptyChest() {
        ASSERT_TRUE(runUntil([this] { // A new level is celebrated first.
            closeWindows();
            return screen() == ScreenNames::OPEN_CHEST && isTouchable();
        })) << screen();
        ASSERT_TRUE(runUntil([this] {
            tap(CHEST_X, CHEST_Y);
            return screen() != ScreenNames::OPEN_CHEST;
        })) << shownText();
        ASSERT_TRUE(goHome()) << screen();
    }
};

TEST_P(RoadsTest, aNewPlayerIsTaught) {
    server->teachNewPlayers();
    start();
    ASSERT_TRUE(runToText("Touch to begin", 600)) << shownText();
    ASSERT_TRUE(runUntil([this] {
        tap(ANYWHERE_X, ANYWHERE_Y);
        pause();
        return isInGame();
    })) << screen();
    playAndWin(ScreenNames::PVE_RESULTS);
}

TEST_P(RoadsTest, aDuelAChestAPurchaseAndAReward) {
    start();
    ASSERT_TRUE(runToHome(600)) << shownText();
    enterArena();
    playAndWin(ScreenNames::COMBAT_RESULTS);
    leaveResult();

    server->orders().at("chest").second("502");
    emptyChest();

    const auto& user = UserManager::getInstance();
    const int coins = user.resources().coins();
    ScreenManager::getInstance().openScreenByName(
        ScreenNames::SHOP, std::make_shared<game::navigation::ShopScreenParams>("chests"));
    tap("Wooden chest");
    tap("Buy");
    emptyChest();
    EXPECT_NE(user.resources().coins(), coins);

    auto& player = *server->findPlayer(user.userId());
    { Ledger(*server, player).setTrigger(Trigger::DUELS, 30); }
    tap("Medals");
    const int diamonds = user.resources().diamonds();
    tap("Take");
    EXPECT_TRUE(runUntil([&] { return user.resources().diamonds() > diamonds; }));
    ASSERT_TRUE(goHome()) << screen();
    run(5);
    EXPECT_EQ(user.resources().resourcesRaw(), player.balance);
}

INSTANTIATE_TEST_SUITE_P(Lines, RoadsTest, testing::Values("near", "home", "mobile", "tram"),
    [](const auto& each) { return std::string(each.param); });

} // namespace
