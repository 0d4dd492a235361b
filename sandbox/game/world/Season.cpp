#include "sandbox/game/world/Season.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace sandbox::game {

bool Season::goOn(int64_t now) {
    if (_endsAt > now)
        return false;
    const bool isFirst = _endsAt == 0;
    _isRunning = isFirst || !_isRunning;
    beginPart(now);
    return !isFirst;
}

double Season::share(int64_t now) const {
    return _isRunning ? std::clamp(1 - double(_endsAt - now) / 1'000 / _runningSeconds, 0.0, 1.0) : 1;
}

void Season::order(const std::string& wish, int64_t now) {
    constexpr int QUICK = 120;
    if (wish == "quick") {
        _runningSeconds = _restSeconds = QUICK;
        beginPart(now);
    } else if (wish == "end") {
        _endsAt = now;
    }
}

nlohmann::json Season::write() const {
    return {_isRunning, _endsAt, _runningSeconds, _restSeconds};
}

void Season::read(const nlohmann::json& state) {
    state.at(0).get_to(_isRunning);
    state.at(1).get_to(_endsAt);
    state.at(2).get_to(_runningSeconds);
    state.at(3).get_to(_restSeconds);
}

} // namespace sandbox::game
