#pragma once

#include "platform/Callback.h"
#include "platform/Clock.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace platform {

/// The one loop of the client: timers, sockets, results of workers and frames all run here, one after another, each
/// inside the guard. With nothing to do it sleeps.
///
/// The loop that a thread made last is `Loop::current()` there until it is destroyed.
///
/// A test makes its own on a `ManualClock` and moves time with `advance()`. When the server that it talks to runs on
/// the same loop (`TcpListener`, `HttpServer`), everything happens in the same order each time and an hour takes no
/// longer than its work.
class Loop {
public:
    explicit Loop(std::shared_ptr<Clock> clock = std::make_shared<SystemClock>());
    ~Loop();
    Loop(const Loop&) = delete;
    Loop& operator=(const Loop&) = delete;

    static Loop& current();
    static bool exists();

    const Clock& clock() const { return *_clock; }
    int64_t now() const { return _clock->milliseconds(); }

    /// Turns until `stop()`, which may come from any thread and before `run()` too.
    void run();
    void stop();

    /// Handles all that is due, after waiting at most so long for something to happen. True when anything ran.
    bool turn(int maxWaitMilliseconds = 0);

    /// Takes functions from any thread and runs them on a later turn. It may outlive the loop: then nothing runs.
    class Mailbox {
    public:
        ~Mailbox();
        void post(std::function<void()> function);

    private:
        friend class Loop;
        Mailbox();
        void wake();
        std::vector<std::function<void()>> take();

        std::mutex _mutex;
        std::vector<std::function<void()>> _posted;
        bool _isOpen = true;
        int _wake;
    };
    const std::shared_ptr<Mailbox>& mailbox() const { return _mailbox; }
    void post(std::function<void()> function) { _mailbox->post(std::move(function)); }

    /// For tests: turns until all that can happen at this moment has happened, the work of workers included. What they
    /// bring comes when nothing else is left to do, in the order of asking: how fast they are never shows.
    void settle();
    /// For tests on a manual clock: moves the clock on and runs each timer at its own moment, `settle()` before each.
    void advance(int64_t milliseconds);
    /// For tests with other threads or programs, which `settle()` knows nothing of: turns until the condition holds.
    /// False when it seems never to come: after some minutes of real time, since a machine may be very busy.
    bool turnUntil(const std::function<bool()>& condition);

    /// What a part of the runtime keeps for each loop: made on first use, gone with the loop.
    template <class T>
    const std::shared_ptr<T> service() {
        auto& kept = _services[typeid(T)];
        if (!kept)
            kept = std::make_shared<T>(*this);
        return std::static_pointer_cast<T>(kept);
    }

    /// What a timer or a watch holds of the loop; giving it up ends it, also from inside its own call.
    class Registration {
    public:
        Registration() = default;
        explicit Registration(std::function<void()> release) : _release(std::move(release)) {}
        Registration(Registration&& other) noexcept : _release(std::exchange(other._release, nullptr)) {}
        Registration& operator=(Registration&& other) noexcept {
            reset();
            _release = std::exchange(other._release, nullptr);
            return *this;
        }
        ~Registration() { reset(); }

        void reset() {
            if (auto release = std::exchange(_release, nullptr))
                release();
        }
        explicit operator bool() const { return static_cast<bool>(_release); }

    private:
        std::function<void()> _release;
    };

    /// Holds what waits for an event and has no other holder; at the longest as long as there can be one.
    [[nodiscard]] Registration keep(std::shared_ptr<void> object);

    /// Calls once at that moment of the clock.
    [[nodiscard]] Registration at(int64_t milliseconds, std::function<void()> function);

    struct Ready {
        bool canRead = false;
        bool canWrite = false;
    };
    /// Calls whenever the descriptor can be read or written, as asked for.
    [[nodiscard]] Registration watch(int descriptor, Ready interest, std::function<void(Ready)> function);

private:
    struct Watch {
        int descriptor;
        std::function<void(Ready)> function;
    };
    using TimerKey = std::pair<int64_t, uint64_t>; // Moment, then order of asking.

    int waitTime(int maxWaitMilliseconds) const;
    bool runPosted();
    bool runTimers();
    bool runWatches(int waitMilliseconds);

    friend class Workers;
    uint64_t beginWork();
    void endWork(uint64_t id, std::function<void()> result);
    bool runOldestWork();

    std::shared_ptr<Clock> _clock;
    Loop* _previous = nullptr;
    std::atomic<bool> _isStopped = false;
    int _poll = -1;
    std::shared_ptr<Mailbox> _mailbox;

    uint64_t _lastId = 0;
    std::map<TimerKey, std::function<void()>> _timers;
    std::unordered_map<uint64_t, std::shared_ptr<Watch>> _watches;
    std::unordered_map<uint64_t, std::shared_ptr<void>> _kept;
    std::map<uint64_t, std::function<void()>> _work; // Of workers; with its result, once that is there.
    bool _isSettling = false;
    std::map<std::type_index, std::shared_ptr<void>> _services;

    std::shared_ptr<bool> _isAlive = std::make_shared<bool>(true); // Registrations may outlive the loop.
};

} // namespace platform
