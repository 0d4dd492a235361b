// What the open console costs while the game goes on logging below it: one frame for each record.

#include "console/ConsoleView.h"
#include "display/Display.h"

#include <benchmark/benchmark.h>

using corelib::Logger;

namespace {

void frameWithNewRecord(benchmark::State& state) {
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    const auto window = platform::create<platform::Window>("bench", 1280, 720);
    const auto display = platform::create<display::Display>(window);
    display->start();
    const auto view = display->overlay().add<console::ConsoleView>();
    view->adjustSize(1280, 720);
    view->start();
    for (auto _ : state) {
        Logger::logInfo("ConnectionManager", "an answer of usual length, with its fields {id: 17, amount: 250}");
        loop.advance(17);
    }
    display->dispose();
    window->dispose();
}
BENCHMARK(frameWithNewRecord)->Unit(benchmark::kMillisecond)->Iterations(600);

} // namespace
