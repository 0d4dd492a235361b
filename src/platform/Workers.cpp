#include "platform/Workers.h"

#include "platform/Guard.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace platform {

namespace {

using Task = std::function<void()>;

class Pool {
public:
    static Pool& instance() {
        static Pool pool;
        return pool;
    }

    ~Pool() {
        {
            const std::scoped_lock lock(_mutex);
            _isEnding = true;
        }
        _changed.notify_all();
        for (auto& thread : _threads)
            thread.join();
    }

    void add(Task task) {
        {
            const std::scoped_lock lock(_mutex);
            _tasks.push_back(std::move(task));
        }
        _changed.notify_one();
    }

private:
    Pool() {
        const unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 4u);
        for (unsigned i = 0; i < count; ++i)
            _threads.emplace_back([this] { work(); });
    }

    void work() {
        for (;;) {
            Task task;
            {
                std::unique_lock lock(_mutex);
                _changed.wait(lock, [this] { return _isEnding || !_tasks.empty(); });
                if (_tasks.empty())
                    return;
                task = std::move(_tasks.front());
                _tasks.pop_front();
            }
            task();
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Task> _tasks;
    std::vector<std::thread> _threads;
    bool _isEnding = false;
};

// What the loop does with the results that are still to come. It ends after all work for it: a worker that went on at
// the end of the program would find tables gone that it reads.
struct Awaited {
    explicit Awaited(Loop&) {}
    ~Awaited() {
        std::unique_lock lock(mutex);
        isEnding = true;
        ended.wait(lock, [this] { return underWay == 0; });
    }

    void begin() {
        const std::scoped_lock lock(mutex);
        ++underWay;
    }
    void end() {
        const std::scoped_lock lock(mutex);
        if (--underWay == 0)
            ended.notify_all();
    }

    std::unordered_map<uint64_t, std::function<void()>> done;

    std::mutex mutex;
    std::condition_variable ended;
    int underWay = 0;
    std::atomic<bool> isEnding = false; // What can be left undone is not begun any more.
};

} // namespace

Loop::Registration Workers::start(std::function<void()> work, std::function<void()> done, Kind kind) {
    auto& loop = Loop::current();
    const auto awaited = loop.service<Awaited>();
    const uint64_t id = loop.beginWork();
    awaited->done.emplace(id, std::move(done));
    const auto isWanted = std::make_shared<std::atomic<bool>>(true);

    const auto finish = [&loop, id](const std::exception_ptr& error) {
        loop.endWork(id, [&loop, id, error] {
            if (error)
                Guard::report(error);
            if (const auto waiting = loop.service<Awaited>()->done.extract(id))
                waiting.mapped()();
        });
    };
    auto carryOut = [work = std::move(work), finish, mailbox = loop.mailbox()](bool isToBeDone) mutable {
        std::exception_ptr error;
        try {
            if (isToBeDone)
                work();
        } catch (...) {
            error = std::current_exception();
        }
        work = nullptr; // The result now belongs to the loop alone.
        mailbox->post([finish, error] { finish(error); });
    };
    if (kind == Kind::MAY_STALL) {
        std::thread([carryOut = std::move(carryOut), isWanted]() mutable {
            carryOut(*isWanted);
        }).detach(); // Nobody waits for it.
    } else {
        awaited->begin();
        Pool::instance().add([carryOut = std::move(carryOut), isWanted, kind, owner = awaited.get()]() mutable {
            carryOut(kind == Kind::LASTING || (*isWanted && !owner->isEnding));
            owner->end();
        });
    }

    return Loop::Registration([id, isWanted, weakly = std::weak_ptr(awaited)] {
        *isWanted = false;
        if (const auto waiting = weakly.lock())
            const auto ended = waiting->done.extract(id);
    });
}

} // namespace platform
