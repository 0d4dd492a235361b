// The whole client in the middle of a duel: the same one each time, with cascades and spells, at 1720 x 1080. Once the
// processor fills the pixels; once the driver is told to draw nothing, and what is left is our own part.

#include "benchmarks/game/main/FrameTimes.h"
#include "tests/game/main/DuelClient.h"

#include <cstdlib>

namespace {

constexpr const char* SEED = "7";
constexpr int SECONDS = 60;

class RecordedDuel : public tests::DuelClient {
public:
    void play(clockid_t measured, benchmark::State& state) {
        start();
        if (!runToHome()) {
            state.SkipWithError("there was no duel");
            return;
        }
        run(1); // Until the loading screen has gone.
        server->orders().at("seed").second(SEED);
        enterArena();
        run(5); // The coin falls.

        FrameTimes times(*window, *display, measured);
        for (int second = 0; second < SECONDS && isInGame(); ++second) {
            act();
            run(1);
        }
        stop();
        times.report(state);
    }

private:
    void TestBody() override {}
};

void duel(benchmark::State& state) {
    const bool isDrawn = state.range(0) != 0;
    setenv("GALLIUM_NOOP", isDrawn ? "0" : "1", true);
    setenv("DUEL_PICTURES", ".", true); // The screen in its true size.
    for (auto _ : state)
        RecordedDuel().play(isDrawn ? CLOCK_MONOTONIC : CLOCK_THREAD_CPUTIME_ID, state);
}
BENCHMARK(duel)
    ->Name("a minute of a duel: our own part, with all pixels")
    ->DenseRange(0, 1)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
