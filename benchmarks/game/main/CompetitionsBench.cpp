// The ladder of the leagues, the race and the tournament at 1720 x 1080, with all pixels: how they open, and how they
// follow the finger.

#include "benchmarks/game/main/FrameTimes.h"
#include "game/managers/ScreenManager.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/world/World.h"

#include <chrono>
#include <cstdlib>

namespace {

constexpr int DRAGS = 20;

class Competitor : public tests::ClientTest {
public:
    void open(benchmark::State& state, const std::string& name) {
        start();
        if (!runToHome()) {
            state.SkipWithError("there is no home screen");
            return;
        }
        run(1); // Until the loading screen has gone.
        server->orders().at("rating").second("1400");
        proto::common::Reward experience; // For the level at which the competitions open.
        experience.set_reward_id(proto::common::reward::Id::RESOURCES);
        experience.mutable_params()->Resize(proto::common::Resources::EXPERIENCE, 0);
        experience.set_params(proto::common::Resources::EXPERIENCE - 1, 500);
        sandbox::game::Ledger::Rewards rewards;
        *rewards.Add() = experience;
        for (auto& [id, player] : server->players()) {
            sandbox::game::Ledger(*server, player).give(rewards);
            server->world().race.countDuel(player, true);
        }
        run(3);
        closeWindows();

        auto& screens = game::managers::ScreenManager::getInstance();
        const auto begin = std::chrono::steady_clock::now();
        screens.openScreenByName(name);
        const bool isThere = runUntil([&] { return screens.currentScreenName() == name && isTouchable(); }, 10);
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - begin;
        if (!isThere) {
            state.SkipWithError("it does not open");
            return;
        }
        FrameTimes times(*window, *display, CLOCK_MONOTONIC);
        for (int i = 0; i < DRAGS; ++i) {
            i / 5 % 2 ? drag({600, 900}, {600, 200}) : drag({600, 200}, {600, 900});
            run(0.3);
        }
        stop();
        times.report(state);
        state.counters["to open ms"] = took.count();
    }

private:
    void TestBody() override {}
};

void competition(benchmark::State& state, const char* name) {
    setenv("GALLIUM_NOOP", "0", true);
    setenv("DUEL_PICTURES", ".", true); // The screen in its true size.
    for (auto _ : state)
        Competitor().open(state, name);
}
BENCHMARK_CAPTURE(competition, the ladder, "rating")->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(competition, the race, "miniRatings")->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(competition, the tournament, "tournament")
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
