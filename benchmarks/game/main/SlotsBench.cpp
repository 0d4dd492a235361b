// The wheels of fortune while they turn.

#include "benchmarks/game/main/FrameTimes.h"
#include "game/managers/SlotsManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"

namespace {

constexpr int SPINS = 20;

class Gambler : public tests::ClientTest {
public:
    void play(clockid_t measured, benchmark::State& state) {
        using namespace game::managers;
        using namespace game::navigation;
        start();
        if (!runToHome()) {
            state.SkipWithError("there are no wheels");
            return;
        }
        server->orders().at("spins").second(std::to_string(SPINS));
        ScreenManager::getInstance().openScreenByName(
            game::navigation::ScreenNames::SHOP, std::make_shared<ShopScreenParams>("slots"));
        runUntil([&] { return isShown("Spin"); });
        run(2);

        FrameTimes times(*window, *display, measured);
        for (int i = 0; i < SPINS; ++i) {
            tap("Spin");
            run(1.2); // They turn for a second.
        }
        stop();
        times.report(state);
    }

private:
    void TestBody() override {}
};

void slots(benchmark::State& state) {
    playBothWays(state, [&state](clockid_t measured) { Gambler().play(measured, state); });
}
BENCHMARK(slots)->Name("the wheels of fortune: our own part, with all pixels")->Apply(bothWays);

} // namespace
