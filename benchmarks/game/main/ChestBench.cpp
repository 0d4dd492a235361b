// A chest's roulette: a strip of sixty cards rolls by twice.

#include "benchmarks/game/main/FrameTimes.h"
#include "game/managers/TimerChestsManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"

namespace {

using namespace game::navigation;
using namespace game::managers;

constexpr const char* STAR_CHEST = "505";
constexpr double ROLL_SECONDS = 13; // At most, with what follows.

class ChestOwner : public tests::ClientTest {
public:
    void play(clockid_t measured, benchmark::State& state) {
        start();
        if (!runToHome()) {
            state.SkipWithError("there is no chest");
            return;
        }
        run(1); // Until the loading screen has gone.
        server->orders().at("chest").second(STAR_CHEST);
        runUntil([] { return !TimerChestsManager::getInstance().timerChests().empty(); });
        openAndTap("Unlock"); // Its countdown begins.
        runUntil([] { return TimerChestsManager::getInstance().isUnlockingAnyChest(); });
        runToHome();
        openAndTap("Open"); // It need not end.
        runToText("Still to come:");

        FrameTimes times(*window, *display, measured);
        run(ROLL_SECONDS);
        tap("Next");
        run(ROLL_SECONDS);
        stop();
        times.report(state);
    }

private:
    void TestBody() override {}
    void openAndTap(const std::string& button) {
        const auto& chest = TimerChestsManager::getInstance().timerChests().at(0);
        ScreenManager::getInstance().openScreenByName(
            ScreenNames::OPEN_CHEST, std::make_shared<OpenChestScreenParams>(chest->itemData(), chest));
        runToText("Star chest");
        run(1);
        tap(button);
    }
};

void roulette(benchmark::State& state) {
    playBothWays(state, [&state](clockid_t measured) { ChestOwner().play(measured, state); });
}
BENCHMARK(roulette)->Name("a chest's roulette: our own part, with all pixels")->Apply(bothWays);

} // namespace
