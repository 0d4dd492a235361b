// What 1000 particles cost in a frame, beside a program that only moves, turns and draws as many squares.

#include "benchmarks/display/BenchStage.h"
#include "benchmarks/display/Floor.h"
#include "particles/QuarnParticleSystem.h"

using namespace particles;

namespace {

constexpr int SYSTEMS = 5;
constexpr int PARTICLES = SYSTEMS * QuarnParticleSystem::CAPACITY_LIMIT;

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
    BenchStage stage;
    std::vector<std::shared_ptr<QuarnParticleSystem>> systems;
    for (int i = 0; i < SYSTEMS; ++i) {
        systems.push_back(stage.root->add<QuarnParticleSystem>(fire()));
        systems.back()->setPosition(200 * i + 200, 360);
        systems.back()->start();
    }
    Floor floor(PARTICLES, 20, BenchStage::WIDTH, BenchStage::HEIGHT);
    const double seconds = stage.compare(
        state,
        [&] {
            for (const auto& system : systems)
                system->advanceTime(1.0 / 60);
        },
        [&] {
            floor.drawFrame();
            stage.window->present();
        });
    state.counters["ns a particle"] = seconds / PARTICLES * 1e9;
}
BENCHMARK(particlesInAFrame)->Name("1000 particles")->UseManualTime()->Unit(benchmark::kMicrosecond);

} // namespace
