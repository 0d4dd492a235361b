// The whole client in the middle of a duel: the same one each time, with cascades and spells.

#include "benchmarks/game/main/FrameTimes.h"
#include "tests/game/main/DuelClient.h"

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
    playBothWays(state, [&state](clockid_t measured) { RecordedDuel().play(measured, state); });
}
BENCHMARK(duel)->Name("a minute of a duel: our own part, with all pixels")->Apply(bothWays);

} // namespace
