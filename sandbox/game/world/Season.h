#pragma once

#include <cstdint>
#include <string>

namespace sandbox::game {

class GameServer;

/// Something that runs for a time, rests, and begins again. The server remembers it under its name, and takes orders
/// for it: "end": the present part is over; "quick": each part takes two minutes from now on.
class Season {
public:
    Season(GameServer& server, const std::string& name, int runningSeconds, int restSeconds);

    bool isRunning() const { return _isRunning; }
    int secondsLeft() const;
    /// So much of it has gone by, 1 when it is over.
    double share() const;
    /// True when it has begun or ended just now.
    bool goOn();

private:
    void beginPart();

    GameServer& _server;
    int _runningSeconds;
    int _restSeconds;
    bool _isRunning = true;
    int64_t _endsAt = 0;
};

} // namespace sandbox::game
