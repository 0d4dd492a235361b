#include "platform/Workers.h"

#include "platform/Guard.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace platform {

namespace {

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

    void add(std::function<void()> task) {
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
            std::function<void()> task;
            {
                std::unique_lock lock(_mutex);
                _changed.wait(lock, [this] { return _isEnding || !_tasks.empty(); });
                if (_isEnding)
                    return;
                task = std::move(_tasks.front());
                _tasks.pop_front();
            }
            task();
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<std::function<void()>> _tasks;
    std::vector<std::thread> _threads;
    bool _isEnding = false;
};

} // namespace

void Workers::start(std::function<std::function<void()>()> work) {
    Pool::instance().add([work = std::move(work), mailbox = Loop::current().mailbox()] {
        std::function<void()> finish;
        try {
            finish = work();
        } catch (...) {
            finish = [error = std::current_exception()] { std::rethrow_exception(error); };
        }
        mailbox->post(std::move(finish));
    });
}

} // namespace platform
