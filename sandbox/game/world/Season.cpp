#include "sandbox/game/world/Season.h"

#include "sandbox/game/GameServer.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace sandbox::game {

Season::Season(GameServer& server, const std::string& name, int runningSeconds, int restSeconds)
    : _server(server), _runningSeconds(runningSeconds), _restSeconds(restSeconds) {
    server.keep(
        name,
        [this] {
            return nlohmann::json{_isRunning, _endsAt, _runningSeconds, _restSeconds};
        },
        [this](const nlohmann::json& state) {
            state.at(0).get_to(_isRunning);
            state.at(1).get_to(_endsAt);
            state.at(2).get_to(_runningSeconds);
            state.at(3).get_to(_restSeconds);
        });
    server.onOrder(name, "end: it ends or begins now; quick: two minutes each time", [this](const std::string& wish) {
        constexpr int QUICK = 120;
        if (wish == "quick") {
            _runningSeconds = _restSeconds = QUICK;
            beginPart();
        } else if (wish == "end") {
            _endsAt = _server.wallMilliseconds();
        }
    });
}

bool Season::goOn() {
    if (_endsAt > _server.wallMilliseconds())
        return false;
    const bool isFirst = _endsAt == 0;
    _isRunning = isFirst || !_isRunning;
    beginPart();
    return !isFirst;
}

void Season::beginPart() {
    _endsAt = _server.wallMilliseconds() + (_isRunning ? _runningSeconds : _restSeconds) * int64_t(1'000);
}

int Season::secondsLeft() const {
    return _server.secondsUntil(_endsAt);
}

double Season::share() const {
    const double left = double(_endsAt - _server.wallMilliseconds()) / 1'000;
    return _isRunning ? std::clamp(1 - left / _runningSeconds, 0.0, 1.0) : 1;
}

} // namespace sandbox::game
