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

struct Task {
    std::function<void()> function;
    bool isLasting;
};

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
            std::erase_if(_tasks, [](const Task& task) { return !task.isLasting; });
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
            task.function();
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Task> _tasks;
    std::vector<std::thread> _threads;
    bool _isEnding = false;
};

// What the loop does with the results that are still to come.
struct Awaited {
    explicit Awaited(Loop&) {}

    uint64_t lastId = 0;
    std::unordered_map<uint64_t, std::function<void()>> done;
};

} // namespace

Loop::Registration Workers::start(std::function<void()> work, std::function<void()> done, Kind kind) {
    auto& loop = Loop::current();
    const auto awaited = loop.service<Awaited>();
    const uint64_t id = ++awaited->lastId;
    awaited->done.emplace(id, std::move(done));
    ++loop._workUnderWay;
    const auto isWanted = std::make_shared<std::atomic<bool>>(true);

    const auto finish = [&loop, id](const std::exception_ptr& error) {
        --loop._workUnderWay;
        if (error)
            Guard::report(error);
        if (const auto waiting = loop.service<Awaited>()->done.extract(id))
            waiting.mapped()();
    };
    Task task{[work = std::move(work), finish, isWanted, kind, mailbox = loop.mailbox()]() mutable {
                  std::exception_ptr error;
                  try {
                      if (*isWanted || kind == Kind::LASTING)
                          work();
                  } catch (...) {
                      error = std::current_exception();
                  }
                  work = nullptr; // The result now belongs to the loop alone.
                  mailbox->post([finish, error] { finish(error); });
              },
        kind == Kind::LASTING};
    if (kind == Kind::MAY_STALL)
        std::thread(std::move(task.function)).detach(); // Nobody waits for it at the end of the program.
    else
        Pool::instance().add(std::move(task));

    return Loop::Registration([id, isWanted, weakly = std::weak_ptr(awaited)] {
        *isWanted = false;
        if (const auto waiting = weakly.lock())
            const auto ended = waiting->done.extract(id);
    });
}

} // namespace platform
