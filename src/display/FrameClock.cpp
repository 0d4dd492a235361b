#include "display/FrameClock.h"

#include "display/Tween.h"
#include "platform/Error.h"
#include "platform/Guard.h"

#include <algorithm>
#include <iterator>

namespace display {

namespace {

class DelayedCall final : public ClockEntry {
public:
    DelayedCall(platform::Callback<void()> call, double seconds, bool isRepeating)
        : _call(std::move(call)), _due(seconds), _period(seconds), _isRepeating(isRepeating) {}

private:
    void advance(double seconds) override {
        // Steps add up with a rounding error: sixty sixtieths make a second all the same.
        constexpr double ROUNDING = 1e-9;
        _elapsed += seconds;
        while (!_isStopped && _elapsed + ROUNDING >= _due) {
            _isStopped = !_isRepeating || !_call.isAlive();
            _due += _period;
            platform::Guard::run(_call);
            if (_period <= 0)
                return;
        }
    }

    platform::Callback<void()> _call;
    double _elapsed = 0;
    double _due;
    double _period;
    bool _isRepeating;
};

} // namespace

class FrameClock::Handler final : public ClockEntry {
public:
    explicit Handler(platform::Callback<void(double)> handler) : call(std::move(handler)) {}

    const platform::Callback<void(double)> call;

private:
    void advance(double seconds) override {
        _isStopped = !call.isAlive();
        call(seconds);
    }
};

FrameClock& FrameClock::game() {
    static auto& clock = *new FrameClock; // What still waits at the program's end is not to run into closed services.
    return clock;
}

FrameClock& FrameClock::application() {
    static auto& clock = *new FrameClock;
    return clock;
}

Tween& FrameClock::tween(platform::Object* target, double seconds, Transition transition) {
    return static_cast<Tween&>(join(std::make_shared<Tween>(target, seconds, std::move(transition))));
}

void FrameClock::removeTweens(const platform::Object* target) {
    for (const auto& entry : _entries)
        if (target && entry->tweenTarget() == target)
            entry->_isStopped = true;
}

Scheduled FrameClock::delayCall(platform::Callback<void()> call, double delaySeconds) {
    return join(std::make_shared<DelayedCall>(std::move(call), delaySeconds, false));
}

Scheduled FrameClock::repeatCall(platform::Callback<void()> call, double periodSeconds) {
    return join(std::make_shared<DelayedCall>(std::move(call), periodSeconds, true));
}

void FrameClock::addFrameHandler(platform::Callback<void(double)> handler) {
    if (!findHandler(handler))
        join(std::make_shared<Handler>(std::move(handler)));
}

void FrameClock::removeFrameHandler(const platform::Callback<void(double)>& handler) {
    if (auto* known = findHandler(handler))
        known->_isStopped = true;
}

void FrameClock::advance(double seconds) {
    if (_isAdvancing)
        throw platform::Error("A step of the frame clock inside its own step");
    _isAdvancing = true;
    _time += seconds;
    const size_t count = _entries.size(); // What joins meanwhile waits for the next step.
    for (size_t i = 0; i < count; ++i) {
        const auto entry = _entries[i];
        if (!entry->_isStopped)
            platform::Guard::run([&] { entry->advance(seconds); });
    }
    _isAdvancing = false;
    dropStopped();
}

void FrameClock::purge() {
    for (const auto& entry : _entries)
        entry->_isStopped = true;
    if (!_isAdvancing)
        dropStopped();
}

ClockEntry& FrameClock::join(std::shared_ptr<ClockEntry> entry) {
    return *_entries.emplace_back(std::move(entry));
}

FrameClock::Handler* FrameClock::findHandler(const platform::Callback<void(double)>& handler) const {
    for (const auto& entry : _entries) {
        auto* known = dynamic_cast<Handler*>(entry.get());
        if (known && !known->_isStopped && known->call == handler)
            return known;
    }
    return nullptr;
}

void FrameClock::dropStopped() {
    auto end = _entries.begin();
    for (auto entry = end; entry != _entries.end(); ++entry)
        if (!(*entry)->_isStopped)
            std::swap(*end++, *entry);
    // Their end may take the last holder of an object with it, which talks to this clock once more: not while we erase.
    const std::vector over(std::make_move_iterator(end), std::make_move_iterator(_entries.end()));
    _entries.erase(end, _entries.end());
}

} // namespace display
