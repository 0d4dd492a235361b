// The whole client in the middle of a duel: the same one each time, with cascades and spells, at 1720 x 1080. Once the
// processor fills the pixels; once the driver is told to draw nothing, and what is left is our own part.

#include "tests/game/main/DuelClient.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>

namespace {

constexpr const char* SEED = "7";
constexpr int SECONDS = 60;
constexpr double LATE = 1000 / 30.0; // Milliseconds: software renderers run at 30 frames a second.

double milliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
}

class RecordedDuel : public tests::DuelClient {
public:
    /// What each frame took, in milliseconds.
    std::vector<double> play(clockid_t measured) {
        start();
        if (!runToHome())
            return {};
        run(1); // Until the loading screen has gone.
        server->orders().at("seed").second(SEED);
        enterArena();
        run(5);     // The coin falls.
        glFinish(); // What was drawn before is not counted.

        std::vector<double> frames;
        double begin = 0;
        window->addEventListener(platform::Window::FRAME, {display.get(), [&] { begin = milliseconds(measured); }},
                                 1000);
        window->addEventListener(platform::Window::FRAME,
                                 {display.get(),
                                  [&] {
                                      glFinish();
                                      frames.push_back(milliseconds(measured) - begin);
                                  }},
                                 -1000);
        for (int second = 0; second < SECONDS && isInGame(); ++second) {
            act();
            run(1);
        }
        stop();
        return frames;
    }

private:
    void TestBody() override {}
};

void duel(benchmark::State& state) {
    const bool isDrawn = state.range(0) != 0;
    setenv("GALLIUM_NOOP", isDrawn ? "0" : "1", true);
    setenv("DUEL_PICTURES", ".", true); // The screen in its true size.
    for (auto _ : state) {
        auto frames = RecordedDuel().play(isDrawn ? CLOCK_MONOTONIC : CLOCK_THREAD_CPUTIME_ID);
        if (frames.empty()) {
            state.SkipWithError("there was no duel");
            return;
        }
        std::ranges::sort(frames);
        const auto late = frames.end() - std::ranges::upper_bound(frames, LATE);
        state.SetIterationTime(frames[frames.size() / 2] / 1000);
        state.counters["median ms"] = frames[frames.size() / 2];
        state.counters["of 100 the longest ms"] = frames[frames.size() * 99 / 100];
        state.counters["longest ms"] = frames.back();
        state.counters["late %"] = 100.0 * double(late) / double(frames.size());
    }
}
BENCHMARK(duel)
    ->Name("a minute of a duel: our own part, with all pixels")
    ->DenseRange(0, 1)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
