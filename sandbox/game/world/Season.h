#pragma once

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <string>

namespace sandbox::game {

/// Something that runs for a time, rests, and begins again.
class Season {
public:
    Season(int runningSeconds, int restSeconds) : _runningSeconds(runningSeconds), _restSeconds(restSeconds) {}

    bool isRunning() const { return _isRunning; }
    int secondsLeft(int64_t now) const { return int((_endsAt - now + 999) / 1'000); }
    /// So much of it has gone by, 1 when it is over.
    double share(int64_t now) const;
    /// True when it has begun or ended just now.
    bool goOn(int64_t now);

    /// "end": the present part is over; "quick": each part takes two minutes from now on.
    void order(const std::string& wish, int64_t now);

    nlohmann::json write() const;
    void read(const nlohmann::json& state);

private:
    void beginPart(int64_t now) { _endsAt = now + (_isRunning ? _runningSeconds : _restSeconds) * int64_t(1'000); }

    int _runningSeconds;
    int _restSeconds;
    bool _isRunning = true;
    int64_t _endsAt = 0;
};

} // namespace sandbox::game
