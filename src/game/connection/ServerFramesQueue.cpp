#include "game/connection/ServerFramesQueue.h"

#include "corelib/Logger.h"
#include "game/connection/ConnectionConsts.h"
#include "platform/Guard.h"

#include <algorithm>

namespace game::connection {

using corelib::Logger;

void ServerFramesQueue::pushFrame(const ServerFrame& frame) {
    _frames.push_back(frame);
    handOn();
}

bool ServerFramesQueue::isOvertakenBy(const ServerFrame& frame) const {
    return !_frames.empty() && !frame.isEvent() && frame.commandNumber < _frames.front().commandNumber;
}

bool ServerFramesQueue::fulfil(const ClientCommand& wish) {
    const auto asked =
        std::ranges::find_if(_askedAhead, [&](const auto& ahead) { return ahead->isDuplicateWith(wish); });
    if (asked == _askedAhead.end())
        return false;
    (*asked)->takeWish(wish);
    _askedAhead.erase(asked);
    handOnSoon(); // Its answer may be here.
    return true;
}

void ServerFramesQueue::stopWaiting() {
    _askedAhead.clear();
    handOnSoon();
}

void ServerFramesQueue::handleLineLost() {
    _askedAhead.clear();
    handOn();
    _repeatedUntil = _lastEventTimestamp;
}

void ServerFramesQueue::clear() {
    _frames.clear();
    _askedAhead.clear();
    _handOnTimer.stop();
    _patienceTimer.stop();
    _lastEventTimestamp = _repeatedUntil = 0; // The next server's clock may stand behind this one's.
}

void ServerFramesQueue::handOn() {
    const auto isTooEarly = [this](const ServerFrame& frame) {
        return std::ranges::count(_askedAhead, frame.commandNumber, &ClientCommand::commandNumber) > 0;
    };
    const auto owner = _handler.owner(); // What he hears may be the end of him, and of us.
    while (!_frames.empty() && !isTooEarly(_frames.front())) {
        _patienceTimer.stop();
        const ServerFrame frame = std::move(_frames.front());
        _frames.pop_front();
        if (frame.isEvent() && frame.timestamp <= _repeatedUntil) {
            Logger::logWarning(
                ConnectionConsts::TAG_EVENT, "Skip already received event, ts: " + std::to_string(frame.timestamp) +
                                                 ", repeated until: " + std::to_string(_repeatedUntil));
            continue;
        }
        if (frame.isEvent())
            _lastEventTimestamp = frame.timestamp;
        platform::Guard::run([&] { _handler(frame); }); // One that can't be read must not stop the rest.
    }
    if (!_frames.empty() && !_patienceTimer.isRunning())
        _patienceTimer.start(ConnectionConsts::AHEAD_PATIENCE, [this] {
            Logger::logWarning(ConnectionConsts::TAG_RESPONSE, "asked ahead for nobody");
            stopWaiting();
        });
}

/// When whoever hears something just now has done with it.
void ServerFramesQueue::handOnSoon() {
    _handOnTimer.start(0, [this] { handOn(); });
}

} // namespace game::connection
