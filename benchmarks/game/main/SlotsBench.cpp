// The wheels of fortune while they turn, at 1720 x 1080, with all pixels: what all processors together do for a frame.

#include "benchmarks/game/main/FrameTimes.h"
#include "game/core/ScreenNames.h"
#include "game/managers/ScreenManager.h"
#include "game/managers/ScreenParams.h"
#include "game/managers/SlotsManager.h"

#include <cstdlib>

namespace {

constexpr int SPINS = 20;

class Gambler : public tests::ClientTest {
public:
    void play(benchmark::State& state) {
        using namespace game::managers;
        start();
        if (!runToHome()) {
            state.SkipWithError("there are no wheels");
            return;
        }
        server->orders().at("spins").second(std::to_string(SPINS));
        ScreenManager::getInstance().openScreenByName(game::core::ScreenNames::SHOP,
                                                      std::make_shared<ShopScreenParams>("slots"));
        runUntil([&] { return isShown("Spin"); });
        run(2);

        FrameTimes times(*window, *display, CLOCK_PROCESS_CPUTIME_ID);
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
    setenv("GALLIUM_NOOP", "0", true);
    setenv("DUEL_PICTURES", ".", true); // The screen in its true size.
    for (auto _ : state)
        Gambler().play(state);
}
BENCHMARK(slots)->Name("the wheels of fortune")->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
