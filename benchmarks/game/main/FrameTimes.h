#pragma once

#include "tests/game/main/ClientTest.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <vector>

/// What each frame of a client takes, in milliseconds: from now on, until the client stops.
class FrameTimes {
public:
    /// CLOCK_MONOTONIC for all that it takes, CLOCK_THREAD_CPUTIME_ID for our own part alone.
    FrameTimes(platform::Window& window, display::Display& display, clockid_t clock) : _clock(clock) {
        glFinish(); // What was drawn before is not counted.
        window.addEventListener(platform::Window::FRAME, {&display, [this] { _begin = now(); }}, 1000);
        window.addEventListener(platform::Window::FRAME,
            {&display,
                [this] {
                    glFinish();
                    _frames.push_back(now() - _begin);
                }},
            -1000);
    }

    void report(benchmark::State& state) {
        constexpr double LATE = 1000 / 30.0; // Software renderers run at 30 frames a second.
        if (_frames.empty()) {
            state.SkipWithError("there was nothing to see");
            return;
        }
        std::ranges::sort(_frames);
        const auto late = _frames.end() - std::ranges::upper_bound(_frames, LATE);
        state.SetIterationTime(_frames[_frames.size() / 2] / 1000);
        state.counters["median ms"] = _frames[_frames.size() / 2];
        state.counters["of 100 the longest ms"] = _frames[_frames.size() * 99 / 100];
        state.counters["longest ms"] = _frames.back();
        state.counters["late %"] = 100.0 * double(late) / double(_frames.size());
    }

private:
    double now() const {
        timespec time{};
        clock_gettime(_clock, &time);
        return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
    }

    clockid_t _clock;
    double _begin = 0;
    std::vector<double> _frames;
};

/// Plays a scene at 1720 x 1080. First the driver is told to draw nothing, and what is left is our own part; then the
/// processor fills the pixels.
template <class Play>
void playBothWays(benchmark::State& state, const Play& play) {
    const bool isDrawn = state.range(0) != 0;
    setenv("GALLIUM_NOOP", isDrawn ? "0" : "1", true);
    setenv("DUEL_TRUE_SIZE", "1", true);
    for (auto _ : state)
        play(isDrawn ? CLOCK_MONOTONIC : CLOCK_THREAD_CPUTIME_ID);
}

inline void bothWays(benchmark::internal::Benchmark* benchmark) {
    benchmark->DenseRange(0, 1)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
}
