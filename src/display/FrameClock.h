#pragma once

#include "display/TransitionFunctions.h"
#include "platform/Callback.h"

#include <memory>
#include <vector>

namespace display {

class Tween;

/// One thing that a clock runs: a tween, a delayed call, a frame handler.
class ClockEntry : public std::enable_shared_from_this<ClockEntry> {
public:
    virtual ~ClockEntry() = default;

protected:
    friend class FrameClock;
    friend class Scheduled;

    virtual void advance(double seconds) = 0;
    virtual const platform::Object* tweenTarget() const { return nullptr; }

    bool _isStopped = false; ///< Over: the clock lets go of it after its step.
};

/// Names what was put on a clock, to stop it before its time. Empty, or over already: nothing happens.
///
///     _hiding = FrameClock::game().delayCall({this, &Tooltip::hide}, 2);
///     _hiding.stop();
class Scheduled {
public:
    Scheduled() = default;
    Scheduled(ClockEntry& entry) : _entry(entry.weak_from_this()) {}

    bool isRunning() const {
        const auto entry = _entry.lock();
        return entry && !entry->_isStopped;
    }
    void stop() {
        if (const auto entry = _entry.lock())
            entry->_isStopped = true;
        _entry.reset();
    }

private:
    std::weak_ptr<ClockEntry> _entry;
};

/// The time of the picture: one step a frame, before sizes settle and before drawing. It stands while nothing is drawn.
///
/// All that is on it runs in the order of joining, each inside the guard. Joining and leaving are safe meanwhile: what
/// joins during a step begins with the next one. What belongs to a disposed object leaves by itself.
class FrameClock {
public:
    /// Purged when a game session ends.
    static FrameClock& game();
    /// Never purged: start-up steps, texture notices, keyboard shifts, the waiting screen.
    static FrameClock& application();

    FrameClock() = default;
    FrameClock(const FrameClock&) = delete;
    FrameClock& operator=(const FrameClock&) = delete;

    /// Changes properties of the target over the time. Say what, in the same breath:
    ///
    ///     clock.tween(card, 0.3, TransitionFunctions::easeOut)
    ///         .animate(&Card::x, &Card::setX, 100)
    ///         .onComplete({this, &Hand::cardArrived});
    Tween& tween(platform::Object* target, double seconds, Transition transition = TransitionFunctions::linear);
    Tween& tween(const std::shared_ptr<platform::Object>& target, double seconds,
        Transition transition = TransitionFunctions::linear) {
        return tween(target.get(), seconds, std::move(transition));
    }
    /// Drops the running and the waiting ones without their end callbacks. Delayed calls stay.
    void removeTweens(const platform::Object* target);

    /// Runs once after the delay; with none, at the next step.
    Scheduled delayCall(platform::Callback<void()> call, double delaySeconds = 0);
    /// Runs after each period, without end.
    Scheduled repeatCall(platform::Callback<void()> call, double periodSeconds);

    /// Called at every step with its seconds. The same handler is held once.
    void addFrameHandler(platform::Callback<void(double seconds)> handler);
    void removeFrameHandler(const platform::Callback<void(double seconds)>& handler);

    void advance(double seconds);
    /// Seconds that this clock has run in all.
    double time() const { return _time; }
    /// Drops everything, without calling anything.
    void purge();

private:
    class Handler;

    ClockEntry& join(std::shared_ptr<ClockEntry> entry);
    Handler* findHandler(const platform::Callback<void(double)>& handler) const;
    void dropStopped();

    std::vector<std::shared_ptr<ClockEntry>> _entries;
    double _time = 0;
    bool _isAdvancing = false;
};

} // namespace display
