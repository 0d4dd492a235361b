// Everybody logs all the time, and every line is kept: what one costs, and what a report makes of all.

#include "corelib/LogKeeper.h"
#include "platform/Loop.h"

#include <benchmark/benchmark.h>

using corelib::Logger;
using corelib::LogKeeper;

namespace {

void logLine(benchmark::State& state) {
    platform::Loop loop;
    Logger::registerOutput(&LogKeeper::getInstance());
    for (auto _ : state)
        Logger::logInfo("ConnectionManager", "answer", 17, 0.25, true);
    Logger::unregisterOutput(&LogKeeper::getInstance());
}
BENCHMARK(logLine);

void sessionLog(benchmark::State& state) {
    platform::Loop loop;
    for (auto _ : state)
        benchmark::DoNotOptimize(LogKeeper::getInstance().currentSessionLog());
    state.counters["MB"] = double(LogKeeper::getInstance().currentSessionLog().size()) / 1e6;
}
BENCHMARK(sessionLog);

} // namespace
