#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/PveManager.h"
#include "game/combat/players/PlayerDeathAnimationView.h"
#include "game/navigation/ScreenNames.h"
#include "proto/combat.pb.h"
#include "tests/game/main/DuelClient.h"

#include <array>
#include <filesystem>
#include <set>

namespace tests {

using game::combat::Combat;
using game::navigation::ScreenNames;

/// The line or the server is lost round the last move of a duel: whoever fought sees who falls and comes to the result,
/// each once. DUEL_COUNT=10 tries all moments.
class DuelEndTest : public DuelClient, public testing::WithParamInterface<const char*> {
protected:
    /// Milliseconds after the last move: it is on its way to the server or back, it is shown, somebody falls, the
    /// result comes.
    static constexpr std::array MOMENTS{100, 3'000, 0, 50, 150, 300, 1'000, 2'000, 3'500, 4'000};

    void enterDuel() {
        const std::string place = GetParam();
        if (place == "Arena") {
            enterArena();
        } else if (place == "Campaign") {
            game::combat::PveManager::getInstance().startPveCombat(2);
            ASSERT_TRUE(runUntil(isInGame)) << screen();
        } else {
            beginAsSomebodyNew();
        }
        run(6); // Until the coin has fallen.
    }
    void beginAsSomebodyNew() {
        stop();
        std::filesystem::remove_all(folder + "/storage");
        server->teachNewPlayers();
        start();
        ASSERT_TRUE(runToText("Touch to begin")) << shownText();
        for (int taps = 0; !isInGame() && taps < 20; ++taps, pause())
            tap(860, 900);
        ASSERT_TRUE(isInGame()) << screen();
    }

    void endDuel(bool isWon) {
        using Action = proto::combat::adminCombatAction::request::ActionType;
        game::combat::CheaterManager::getInstance().requestAdminCombatAction(isWon ? Action::WIN : Action::LOSE);
    }
    void watch(int milliseconds) {
        for (int passed = 0; passed < milliseconds; passed += 50) {
            look();
            loop.advance(50);
        }
    }
    void forget() {
        _falls.clear();
        _results = 0;
    }
    int falls() const { return int(_falls.size()); }
    int results() const { return _results; }

private:
    void look() {
        if (const auto* fall = findView<game::combat::PlayerDeathAnimationView>(display->stage()))
            _falls.insert(fall->weak_from_this());
        if (!isTouchable())
            return;
        const std::string former = std::exchange(_screen, screen());
        if (_screen != former && (_screen == ScreenNames::COMBAT_RESULTS || _screen == ScreenNames::PVE_RESULTS))
            ++_results;
    }

    std::set<std::weak_ptr<const platform::Object>, std::owner_less<>> _falls;
    std::string _screen;
    int _results = 0;
};

TEST_P(DuelEndTest, isSeenOnce) {
    provoke("Error while downloading file"); // What did not come is asked for again.
    start();
    ASSERT_TRUE(runToHome());
    const std::vector<std::pair<std::string, std::function<void()>>> troubles{
        {"the line breaks", [this] { gameHost->cutLines(); }},
        {"nobody can be reached for a while",
            [this] {
                webHost.close();
                gameHost->cutLines();
                watch(12'000);
                webHost.open();
            }},
        {"the server begins anew",
            [this] {
                stopServer();
                watch(2'000);
                startServer();
            }},
    };
    for (int i = 0; i < wished("DUEL_COUNT", 1); ++i)
        for (const auto& [name, happen] : troubles) {
            const int moment = MOMENTS[size_t(i) % MOMENTS.size()];
            SCOPED_TRACE(name + " after " + std::to_string(moment));
            enterDuel();
            if (HasFatalFailure())
                return;
            // Who loses the first of all begins anew, without a word of it.
            const bool isWon = i % 2 == 0 || GetParam() == std::string("Introduction");
            forget();
            endDuel(isWon);
            watch(moment);
            happen();
            for (int seconds = 1; seconds < 90 && (results() == 0 || Combat::hasCurrent()); ++seconds) {
                watch(1'000);
                if (seconds % 30 == 0 && isInGame())
                    endDuel(isWon); // The last move had not reached the server that went.
            }
            watch(5'000);
            EXPECT_EQ(results(), 1) << screen();
            const bool isNewSession = name == troubles.back().first; // It has no duel in which somebody could fall.
            EXPECT_TRUE(falls() == 1 || isNewSession) << falls();
            EXPECT_FALSE(Combat::hasCurrent());
            EXPECT_TRUE(isTouchable());
            if (screen() == ScreenNames::COMBAT_RESULTS)
                leaveResult();
            ASSERT_TRUE(goHome()) << screen();
        }
}

INSTANTIATE_TEST_SUITE_P(Places, DuelEndTest, testing::Values("Arena", "Campaign", "Introduction"),
    [](const auto& each) { return std::string(each.param); });

} // namespace tests
