// The home screen with all on it that moves by itself: chests that jump and count, offers with their time.

#include "benchmarks/game/main/FrameTimes.h"

namespace {

constexpr double SECONDS = 30;

class FullHome : public tests::ClientTest {
public:
    void watch(clockid_t measured, benchmark::State& state) {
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
    playBothWays(state, [&state](clockid_t measured) { FullHome().watch(measured, state); });
}
BENCHMARK(home)->Name("the home screen, full: our own part, with all pixels")->Apply(bothWays);

} // namespace
