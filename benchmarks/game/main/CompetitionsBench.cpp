// The ladder of the leagues, the race and the tournament: how they open, and how they follow the finger.

#include "benchmarks/game/main/FrameTimes.h"
#include "game/navigation/ScreenManager.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/world/World.h"

#include <ctime>

namespace {

constexpr int DRAGS = 20;

double milliseconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
}

class Competitor : public tests::ClientTest {
public:
    void visit(benchmark::State& state, const std::string& name, clockid_t measured) {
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

        auto& screens = game::navigation::ScreenManager::getInstance();
        const double begin = milliseconds(measured);
        screens.openScreenByName(name);
        const bool isThere = runToScreen(name, 10);
        if (!isThere) {
            state.SkipWithError("it does not open");
            return;
        }
        state.counters["to open ms"] = milliseconds(measured) - begin;

        FrameTimes times(*window, *display, measured);
        for (int i = 0; i < DRAGS; ++i) {
            i / 5 % 2 ? drag({600, 900}, {600, 200}) : drag({600, 200}, {600, 900});
            run(0.3);
        }
        stop();
        times.report(state);
    }

private:
    void TestBody() override {}
};

void competition(benchmark::State& state, const char* name) {
    playBothWays(state, [&](clockid_t measured) { Competitor().visit(state, name, measured); });
}
BENCHMARK_CAPTURE(competition, the ladder, "rating")->Apply(bothWays);
BENCHMARK_CAPTURE(competition, the race, "miniRatings")->Apply(bothWays);
BENCHMARK_CAPTURE(competition, the tournament, "tournament")->Apply(bothWays);

} // namespace
