#include "platform/Loop.h"

#include "platform/Error.h"
#include "platform/Guard.h"

#include <netinet/in.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <cstring>

namespace platform {

namespace {

thread_local Loop* currentLoop = nullptr;

// The event descriptor has this id; ids of watches begin at 1.
constexpr uint64_t WAKE_ID = 0;

constexpr int WHOLE_MINUTE = 60'000;

/// What this machine sends to itself lies in the system's queue for a moment, a longer one while others keep the
/// processors busy. A message that comes back has it all before it.
class Echo {
public:
    explicit Echo(Loop&) : _socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        auto* self = reinterpret_cast<sockaddr*>(&address);
        const timeval most{.tv_sec = 1, .tv_usec = 0};
        setsockopt(_socket, SOL_SOCKET, SO_RCVTIMEO, &most, sizeof most);
        if (bind(_socket, self, size) != 0 || getsockname(_socket, self, &size) != 0 ||
            connect(_socket, self, size) != 0)
            throw Error(std::string("The loop can't reach its own machine: ") + std::strerror(errno));
    }
    ~Echo() { close(_socket); }
    Echo(const Echo&) = delete;
    Echo& operator=(const Echo&) = delete;

    void wait() {
        constexpr int TIMES = 3; // A greeting is answered, and the answer again.
        for (char byte = 0, i = 0; i < TIMES; ++i)
            if (send(_socket, &byte, 1, 0) == 1) [[maybe_unused]]
                const auto size = recv(_socket, &byte, 1, 0);
    }

private:
    int _socket;
};

} // namespace

Loop::Loop(std::shared_ptr<Clock> clock)
    : _clock(std::move(clock)), _previous(std::exchange(currentLoop, this)), _poll(epoll_create1(EPOLL_CLOEXEC)),
      _mailbox(new Mailbox) {
    epoll_event event{};
    event.events = EPOLLIN;
    event.data.u64 = WAKE_ID;
    if (_poll < 0 || epoll_ctl(_poll, EPOLL_CTL_ADD, _mailbox->_wake, &event) != 0)
        throw Error(std::string("The loop got no descriptors: ") + std::strerror(errno));
}

Loop::~Loop() {
    _services.clear();
    *_isAlive = false;
    for (Loop** link = &currentLoop; *link; link = &(*link)->_previous)
        if (*link == this) { // Loops need not end in the order of their making.
            *link = _previous;
            break;
        }
    {
        const std::scoped_lock lock(_mailbox->_mutex);
        _mailbox->_isOpen = false;
    }
    _mailbox->take(); // Outside the lock: what dies with the functions may post again.
    close(_poll);
}

Loop& Loop::current() {
    if (!currentLoop)
        throw Error("This thread has no loop yet");
    return *currentLoop;
}

bool Loop::exists() {
    return currentLoop != nullptr;
}

void Loop::run() {
    while (!_isStopped.exchange(false))
        turn(WHOLE_MINUTE);
}

void Loop::stop() {
    _isStopped = true;
    _mailbox->wake();
}

bool Loop::turn(int maxWaitMilliseconds) {
    const bool hasRunWatches = runWatches(waitTime(maxWaitMilliseconds));
    const bool hasRunPosted = runPosted();
    const bool hasRunTimers = runTimers();
    return hasRunWatches || hasRunPosted || hasRunTimers;
}

Loop::Mailbox::Mailbox() : _wake(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {}

Loop::Mailbox::~Mailbox() {
    close(_wake);
}

void Loop::Mailbox::post(std::function<void()> function) {
    const std::scoped_lock lock(_mutex);
    if (!_isOpen)
        return;
    if (_posted.empty()) // Otherwise the loop is awake already.
        wake();
    _posted.push_back(std::move(function));
}

void Loop::Mailbox::wake() {
    const uint64_t one = 1;
    [[maybe_unused]] const auto written = write(_wake, &one, sizeof one);
}

std::vector<std::function<void()>> Loop::Mailbox::take() {
    const std::scoped_lock lock(_mutex);
    return std::exchange(_posted, {});
}

void Loop::settle() {
    const bool wasSettling = std::exchange(_isSettling, true);
    const auto hasMoreArrived = [this] {
        if (_watches.empty())
            return false;
        service<Echo>()->wait();
        return turn();
    };
    while (turn() || hasMoreArrived() || runOldestWork()) {
    }
    _isSettling = wasSettling;
}

uint64_t Loop::beginWork() {
    return _work.emplace(++_lastId, nullptr).first->first;
}

void Loop::endWork(uint64_t id, std::function<void()> result) {
    if (_isSettling) {
        _work.at(id) = std::move(result);
        return;
    }
    _work.erase(id);
    result();
}

/// False when there is none. Otherwise waits for its result.
bool Loop::runOldestWork() {
    if (_work.empty())
        return false;
    while (!_work.begin()->second)
        turn(WHOLE_MINUTE);
    const auto oldest = _work.extract(_work.begin());
    Guard::run(oldest.mapped());
    return true;
}

void Loop::advance(int64_t milliseconds) {
    auto& clock = dynamic_cast<ManualClock&>(*_clock);
    const int64_t end = now() + milliseconds;
    settle();
    while (!_timers.empty() && _timers.begin()->first.first <= end) {
        clock.advance(std::max<int64_t>(0, _timers.begin()->first.first - now()));
        settle();
    }
    clock.advance(end - now());
    settle();
}

bool Loop::turnUntil(const std::function<bool()>& condition) {
    using Time = std::chrono::steady_clock;
    const auto end = Time::now() + std::chrono::minutes(5);
    while (!condition()) {
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - Time::now()).count();
        if (left <= 0)
            return false;
        turn(int(left));
    }
    return true;
}

Loop::Registration Loop::keep(std::shared_ptr<void> object) {
    const uint64_t id = ++_lastId;
    _kept.emplace(id, std::move(object));
    return Registration([this, id, isAlive = _isAlive] {
        if (*isAlive)
            const auto ended = _kept.extract(id); // It may hold the last reference to what gives up others.
    });
}

Loop::Registration Loop::at(int64_t milliseconds, std::function<void()> function) {
    const TimerKey key{milliseconds, ++_lastId};
    _timers.emplace(key, std::move(function));
    return Registration([this, key, isAlive = _isAlive] {
        if (*isAlive)
            _timers.erase(key);
    });
}

Loop::Registration Loop::watch(int descriptor, Ready interest, std::function<void(Ready)> function) {
    const uint64_t id = ++_lastId;
    epoll_event event{};
    event.events = (interest.canRead ? EPOLLIN | EPOLLRDHUP : 0u) | (interest.canWrite ? EPOLLOUT : 0u);
    event.data.u64 = id;
    if (epoll_ctl(_poll, EPOLL_CTL_ADD, descriptor, &event) != 0)
        throw Error(std::string("Can't watch a descriptor: ") + std::strerror(errno));
    _watches.emplace(id, std::make_shared<Watch>(Watch{descriptor, std::move(function)}));
    return Registration([this, id, descriptor, isAlive = _isAlive] {
        if (!*isAlive)
            return;
        const auto ended = _watches.extract(id); // It may hold the last reference to what gives up other watches.
        epoll_ctl(_poll, EPOLL_CTL_DEL, descriptor, nullptr);
    });
}

int Loop::waitTime(int maxWaitMilliseconds) const {
    if (_timers.empty())
        return maxWaitMilliseconds;
    const int64_t untilTimer = std::max<int64_t>(0, _timers.begin()->first.first - now());
    return static_cast<int>(std::min<int64_t>(maxWaitMilliseconds, untilTimer));
}

bool Loop::runPosted() {
    const auto posted = _mailbox->take(); // What is posted meanwhile waits for the next turn.
    for (const auto& function : posted)
        Guard::run(function);
    return !posted.empty();
}

bool Loop::runTimers() {
    const TimerKey end{now(), _lastId}; // A timer set meanwhile waits for the next turn, however soon it is due.
    bool hasRun = false;
    while (!_timers.empty() && _timers.begin()->first.first <= end.first) {
        auto next = _timers.begin();
        while (next != _timers.end() && next->first.second > end.second)
            ++next;
        if (next == _timers.end() || next->first.first > end.first)
            break;
        const auto function = std::move(next->second);
        _timers.erase(next);
        Guard::run(function);
        hasRun = true;
    }
    return hasRun;
}

bool Loop::runWatches(int waitMilliseconds) {
    std::array<epoll_event, 64> events;
    const auto wait = [&](int milliseconds) {
        return epoll_wait(_poll, events.data(), static_cast<int>(events.size()), milliseconds);
    };
    int count = wait(waitMilliseconds);
    if (count < 0 && errno == EINTR) // The system had stopped us: what came meanwhile goes before timers that are due.
        count = wait(0);
    bool hasRun = false;
    for (int i = 0; i < count; ++i) {
        if (events[i].data.u64 == WAKE_ID) {
            uint64_t times = 0;
            [[maybe_unused]] const auto taken = read(_mailbox->_wake, &times, sizeof times);
            continue;
        }
        const auto found = _watches.find(events[i].data.u64);
        if (found == _watches.end())
            continue; // Given up by a call earlier in this turn.
        const auto watch = found->second;
        const uint32_t flags = events[i].events;
        const bool hasFailed = flags & (EPOLLERR | EPOLLHUP);
        const Ready ready{hasFailed || (flags & (EPOLLIN | EPOLLRDHUP)), hasFailed || (flags & EPOLLOUT)};
        Guard::run([&] { watch->function(ready); });
        hasRun = true;
    }
    return hasRun;
}

} // namespace platform
