#pragma once

#include "benchmarks/display/Allocations.h"
#include "display/Display.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cstdlib>
#include <ctime>

inline double cpuSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

/// A display whose frames are measured. Filling pixels is left out: Mesa's driver is told to draw nothing.
class BenchStage {
public:
    static constexpr int WIDTH = 1280;
    static constexpr int HEIGHT = 720;

    explicit BenchStage(bool isDrawn = false) : driver(setenv("GALLIUM_NOOP", isDrawn ? "0" : "1", true)) {
        root = display->createRoot<display::Container>();
        display->start();
    }
    ~BenchStage() {
        display->dispose();
        window->dispose();
    }

    /// A sixtieth of a second later.
    void frame() {
        clock->advance(17);
        window->dispatchEventWith(platform::Window::FRAME);
    }

    /// Runs `step` and a frame of ours, then one of the least program that does the same, in turns: the machine changes
    /// its speed all the time. Tells what ours takes, in seconds and in multiples of the other.
    template <class Step, class Floor>
    double compare(benchmark::State& state, const Step& step, const Floor& drawFloor) {
        loop.settle();                // Pictures are prepared on workers.
        for (int i = 0; i < 200; ++i) // Everything finds its memory, and particles take their places.
            step(), frame();
        size_t allocated = 0;
        double ours = 0;
        double floors = 0;
        for (auto _ : state) {
            const size_t before = allocations;
            const double start = cpuSeconds();
            step();
            frame();
            allocated += allocations - before;
            const double middle = cpuSeconds();
            drawFloor();
            ours += middle - start;
            floors += cpuSeconds() - middle;
            state.SetIterationTime(middle - start);
        }
        state.counters["floors"] = ours / floors;
        state.counters["allocations"] = double(allocated) / double(state.iterations());
        return ours / double(state.iterations());
    }

    // Whoever asks for a new buffer in each frame, as the floors do, would give its memory back to the system each
    // time.
    static inline const int KEEPING_MEMORY = mallopt(M_MMAP_THRESHOLD, 32 << 20) + mallopt(M_TRIM_THRESHOLD, 256 << 20);
    int driver; // Chosen before the window loads it.
    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    std::shared_ptr<platform::Window> window = platform::create<platform::Window>("bench", WIDTH, HEIGHT);
    std::shared_ptr<display::Display> display = platform::create<display::Display>(window);
    std::shared_ptr<display::Container> root;
};
