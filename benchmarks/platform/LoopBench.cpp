// What the loop costs, each time beside the bare library or system call doing the same.

#include "platform/Application.h"
#include "platform/Timer.h"
#include "platform/Window.h"
#include "platform/Workers.h"

#include <asio/io_context.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <benchmark/benchmark.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <ctime>

using namespace platform;

namespace {

void idleTurn(benchmark::State& state) {
    Loop loop;
    Timer far(3'600'000, [] {});
    for (auto _ : state)
        loop.turn();
}
BENCHMARK(idleTurn);

void idleTurnBare(benchmark::State& state) {
    const int poll = epoll_create1(0);
    const int wake = eventfd(0, EFD_NONBLOCK);
    epoll_event event{};
    event.events = EPOLLIN;
    epoll_ctl(poll, EPOLL_CTL_ADD, wake, &event);
    for (auto _ : state)
        benchmark::DoNotOptimize(epoll_wait(poll, &event, 1, 0));
    close(wake);
    close(poll);
}
BENCHMARK(idleTurnBare)->Name("idleTurn/bare epoll");

// Sets so many timers, due at scattered moments, and runs them all.
void timers(benchmark::State& state) {
    const auto clock = std::make_shared<ManualClock>();
    Loop loop(clock);
    int run = 0;
    for (auto _ : state) {
        std::vector<std::unique_ptr<Timer>> all;
        for (int i = 0; i < 10'000; ++i)
            all.push_back(std::make_unique<Timer>(i * 7919 % 1000, [&run] { ++run; }));
        clock->advance(1000);
        loop.turn();
    }
    if (run != 10'000 * int(state.iterations()))
        state.SkipWithError("timers were lost");
}
BENCHMARK(timers)->Name("timers 10000")->Unit(benchmark::kMillisecond);

void timersBare(benchmark::State& state) {
    asio::io_context context;
    int run = 0;
    for (auto _ : state) {
        std::vector<std::unique_ptr<asio::steady_timer>> all;
        const auto start = std::chrono::steady_clock::now() - std::chrono::seconds(2);
        for (int i = 0; i < 10'000; ++i) {
            all.push_back(
                std::make_unique<asio::steady_timer>(context, start + std::chrono::milliseconds(i * 7919 % 1000)));
            all.back()->async_wait([&run](const std::error_code& error) { run += !error; });
        }
        context.restart();
        context.run();
    }
    if (run != 10'000 * int(state.iterations()))
        state.SkipWithError("timers were lost");
}
BENCHMARK(timersBare)->Name("timers 10000/bare asio")->Unit(benchmark::kMillisecond);

// A piece of work on another thread and its answer on the loop.
void workers(benchmark::State& state) {
    Loop loop;
    int run = 0;
    for (auto _ : state) {
        const auto work = Workers::run<int>([] { return 1; }, [&run](int one) { run += one; });
        loop.settle();
    }
    if (run != int(state.iterations()))
        state.SkipWithError("results were lost");
}
BENCHMARK(workers)->Name("worker and back")->UseRealTime();

double processSeconds() {
    timespec now{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

// Share of one core that a window with nothing to draw takes at a frame rate; 4 is the background's.
void window(benchmark::State& state) {
    Loop loop;
    const auto shown = create<Window>("bench", 640, 360);
    shown->setFrameRate(double(state.range(0)));
    Timer end;
    double used = 0;
    for (auto _ : state) {
        const double before = processSeconds();
        end.start(3000, [&loop] { loop.stop(); });
        loop.run();
        used += processSeconds() - before;
    }
    state.counters["% of a core"] = 100 * used / (3 * double(state.iterations()));
    shown->dispose();
}
BENCHMARK(window)
    ->Name("window idle, frames a second")
    ->Arg(4)
    ->Arg(60)
    ->Iterations(1)
    ->UseRealTime()
    ->Unit(benchmark::kSecond);

} // namespace
