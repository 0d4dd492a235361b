// The home screen with all on it that moves by itself: chests that jump and count, offers with their time, at
// 1720 x 1080. Once the processor fills the pixels; once the driver is told to draw nothing, and what is left is our
// own part.

#include "benchmarks/game/main/FrameTimes.h"

#include <cstdlib>

namespace {

constexpr double SECONDS = 30;

class FullHome : public tests::ClientTest {
public:
    void watch(benchmark::State& state, clockid_t measured) {
        start();
        if (!runToHome()) {
            state.SkipWithError("there is no home screen");
            return;
        }
        for (const char* chest : {"501", "504", "504", "505", "505"})
            server->orders().at("chest").second(chest);
        for (const char* offer : {"41", "42", "45"})
            server->orders().at("offer").second(offer);
        for (int i = 0; i < 4; ++i) { // Offers and chests announce themselves, one after the other.
            run(2);
            closeWindows();
            goHome();
        }

        FrameTimes times(*window, *display, measured);
        run(SECONDS);
        stop();
        times.report(state);
    }

private:
    void TestBody() override {}
};

void home(benchmark::State& state) {
    const bool isDrawn = state.range(0) != 0;
    setenv("GALLIUM_NOOP", isDrawn ? "0" : "1", true);
    setenv("DUEL_PICTURES", ".", true); // The screen in its true size.
    for (auto _ : state)
        FullHome().watch(state, isDrawn ? CLOCK_MONOTONIC : CLOCK_THREAD_CPUTIME_ID);
}
BENCHMARK(home)
    ->Name("the home screen, full: our own part, with all pixels")
    ->DenseRange(0, 1)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
