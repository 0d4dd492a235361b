#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <utility>

namespace services {

/// Files that wait for their turn: the urgent ones first, two at a time, each file once however many ask for it.
template <class Load>
class LoadQueue {
public:
    static constexpr int NUM_PARALLEL = 2;

    /// What waits or runs for that file; null when nobody asked for it.
    std::shared_ptr<Load> find(const std::string& cleanUrl) const {
        const auto found = _loads.find(cleanUrl);
        return found == _loads.end() ? nullptr : found->second;
    }

    void add(const std::string& cleanUrl, std::shared_ptr<Load> load, bool isUrgent) {
        _loads[cleanUrl] = load;
        (isUrgent ? _urgent : _normal).push_back(std::move(load));
    }

    /// The next one to start; null when none waits or no place is free.
    std::shared_ptr<Load> takeNext() {
        auto& queue = _urgent.empty() ? _normal : _urgent;
        if (_running == NUM_PARALLEL || queue.empty())
            return nullptr;
        ++_running;
        auto next = std::move(queue.front());
        queue.pop_front();
        return next;
    }

    void finish(const std::string& cleanUrl) {
        _loads.erase(cleanUrl);
        --_running;
    }

    void disposeAll() {
        for (const auto& [url, load] : std::exchange(_loads, {}))
            load->dispose();
        _urgent.clear();
        _normal.clear();
    }

private:
    std::map<std::string, std::shared_ptr<Load>> _loads;
    std::deque<std::shared_ptr<Load>> _urgent;
    std::deque<std::shared_ptr<Load>> _normal;
    int _running = 0;
};

} // namespace services
