#pragma once

#include "platform/Loop.h"

namespace platform {

/// Calls back after a time, once or again and again. Independent of the frame clock: it runs in the background too.
/// Destroying it stops it.
class Timer {
public:
    Timer() = default;
    Timer(const Timer&) = delete; // The loop calls it where it stands.
    Timer& operator=(const Timer&) = delete;
    Timer(int milliseconds, Callback<void()> handler) { start(milliseconds, std::move(handler)); }

    /// Begins anew, whatever ran before.
    void start(int milliseconds, Callback<void()> handler);
    /// Like `start`, and goes on until it is stopped.
    void startRepeating(int milliseconds, Callback<void()> handler);
    /// The full time again, with the same handler.
    void restart();
    void stop() { _registration.reset(); }
    bool isRunning() const { return static_cast<bool>(_registration); }

private:
    void schedule(int64_t moment);
    void fire(int64_t moment);

    Callback<void()> _handler;
    int _milliseconds = 0;
    bool _isRepeating = false;
    Loop::Registration _registration;
};

} // namespace platform
