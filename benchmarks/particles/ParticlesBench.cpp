// What 1000 particles cost in a frame, beside a program that only moves, turns and draws as many squares. Filling
// pixels is left out: Mesa's driver is told to draw nothing.

#include "benchmarks/display/Allocations.h"
#include "benchmarks/display/Floor.h"
#include "display/Display.h"
#include "particles/QuarnParticleSystem.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>

using namespace particles;

namespace {

constexpr int WIDTH = 1280;
constexpr int HEIGHT = 720;
constexpr int SYSTEMS = 5;
constexpr int PARTICLES = SYSTEMS * QuarnParticleSystem::CAPACITY_LIMIT;

double cpuSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

SystemOptions fire() {
    SystemOptions options;
    options.frames = {display::Texture::fromColor(32, 32, 0xFFFFFFFF)};
    options.maxParticles = QuarnParticleSystem::CAPACITY_LIMIT;
    options.lifespanVariance = 0.5;
    options.angleVariance = options.rotationEndVariance = 3;
    options.gravityY = -50;
    options.radialAcceleration = 10;
    options.finishColor = {1, 0.5, 0, 0};
    options.fadeInTime = 0.2;
    return options;
}

void particlesInAFrame(benchmark::State& state) {
    setenv("GALLIUM_NOOP", "1", true);
    platform::Loop loop;
    const auto window = platform::create<platform::Window>("bench", WIDTH, HEIGHT);
    const auto display = platform::create<display::Display>(window);
    const auto root = display->createRoot<display::Container>();
    display->start();
    std::vector<std::shared_ptr<QuarnParticleSystem>> systems;
    for (int i = 0; i < SYSTEMS; ++i) {
        systems.push_back(root->add<QuarnParticleSystem>(fire()));
        systems.back()->setPosition(200 * i + 200, 360);
        systems.back()->start();
    }
    Floor floor(PARTICLES, 20, WIDTH, HEIGHT);

    const auto drawFrame = [&] {
        for (const auto& system : systems)
            system->advanceTime(1.0 / 60);
        window->dispatchEventWith(platform::Window::FRAME);
    };
    for (int i = 0; i < 200; ++i)
        drawFrame();
    size_t allocated = 0;
    double ours = 0;
    double floors = 0;
    for (auto _ : state) {
        const size_t before = allocations;
        const double start = cpuSeconds();
        drawFrame();
        allocated += allocations - before;
        const double middle = cpuSeconds();
        floor.drawFrame();
        window->present();
        ours += middle - start;
        floors += cpuSeconds() - middle;
        state.SetIterationTime(middle - start);
    }
    state.counters["ns a particle"] = ours / PARTICLES / double(state.iterations()) * 1e9;
    state.counters["floors"] = ours / floors;
    state.counters["allocations"] = double(allocated) / double(state.iterations());
    display->dispose();
    window->dispose();
}
BENCHMARK(particlesInAFrame)->Name("1000 particles")->UseManualTime()->Unit(benchmark::kMicrosecond);

} // namespace
