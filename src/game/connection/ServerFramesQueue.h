#pragma once

#include "game/connection/ClientCommand.h"
#include "game/connection/FrameReader.h"
#include "platform/Timer.h"

#include <algorithm>
#include <deque>

namespace game::connection {

/// Holds what the server has sent until it is heard: in the server's order, and each event once. The answer to what was
/// asked ahead waits until somebody wishes for it, and all behind it waits as well.
class ServerFramesQueue {
public:
    void setHandler(platform::Callback<void(const ServerFrame&)> handler) { _handler = std::move(handler); }

    void pushFrame(const ServerFrame& frame);
    /// It answers an earlier question than what waits here: the server has an order of its own.
    bool isOvertakenBy(const ServerFrame& frame) const;

    void addAskedAhead(std::shared_ptr<ClientCommand> command) { _askedAhead.push_back(std::move(command)); }
    /// False when it was not asked ahead.
    bool fulfil(const ClientCommand& wish);
    /// Nobody will wish for the rest of them.
    void stopWaiting();

    /// A server that can't know what the broken line has delivered sends its events again.
    void handleLineLost();
    /// What is dated later is no repetition: an event with a wrong date must not make us deaf.
    void handleLogin(uint64_t timestamp) { _repeatedUntil = std::min(_repeatedUntil, timestamp); }
    void clear();

private:
    void handOn();
    void handOnSoon();

    platform::Callback<void(const ServerFrame&)> _handler;
    std::deque<ServerFrame> _frames;
    std::vector<std::shared_ptr<ClientCommand>> _askedAhead; ///< And not wished for yet.
    platform::Timer _handOnTimer;
    platform::Timer _patienceTimer;   ///< Runs while an answer waits.
    uint64_t _lastEventTimestamp = 0; ///< In microseconds.
    uint64_t _repeatedUntil = 0;
};

} // namespace game::connection
