#pragma once

#include <cstdint>

namespace platform {

/// Where all time comes from. Handed to the loop, so that a test can run hours in a blink.
class Clock {
public:
    virtual ~Clock() = default;

    /// Since the process started; never steps back and runs on while the device sleeps.
    virtual int64_t milliseconds() const = 0;
    /// Since 1970 UTC.
    virtual int64_t wallMilliseconds() const = 0;
};

class SystemClock final : public Clock {
public:
    int64_t milliseconds() const override;
    int64_t wallMilliseconds() const override;
};

/// A clock that a test turns.
class ManualClock final : public Clock {
public:
    int64_t milliseconds() const override { return _milliseconds; }
    int64_t wallMilliseconds() const override { return _wallStart + _milliseconds; }

    void advance(int64_t milliseconds) { _milliseconds += milliseconds; }
    void setWallStart(int64_t wallMilliseconds) { _wallStart = wallMilliseconds; }

private:
    int64_t _milliseconds = 0;
    int64_t _wallStart = 1'600'000'000'000;
};

} // namespace platform
