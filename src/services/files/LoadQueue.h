#pragma once

#include "services/files/FileRequestData.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <utility>

namespace services {

/// Files that wait for their turn: the urgent ones first, two at a time, each file once however many ask for it. What
/// nobody waits for takes one place at most: on a slow line it may hold it for long.
template <class Load>
class LoadQueue {
public:
    static constexpr int NUM_PARALLEL = 2;

    /// Joins what waits or runs under that name, or queues what is made for it.
    template <class Maker>
    void add(const std::string& name, const std::shared_ptr<FileRequestData>& request, Maker make) {
        auto& load = _loads[name];
        if (!load) {
            load = make();
            queueOf(request->urgency).push_back(load);
            return;
        }
        const Urgency former = load->requestData()->urgency;
        load->requestData()->join(*request);
        // Among those that somebody waits for, who came first is served first.
        if (former >= Urgency::PRELOAD && request->urgency < former && std::erase(queueOf(former), load) > 0)
            queueOf(request->urgency).push_back(load);
    }

    /// The next one to start; null when none waits or no place is free.
    std::shared_ptr<Load> takeNext() {
        const auto queue = std::ranges::find_if(_queues, [](const auto& each) { return !each.empty(); });
        if (queue == _queues.end() || _running >= (&*queue == &queueOf(Urgency::IDLE) ? 1 : NUM_PARALLEL))
            return nullptr;
        ++_running;
        auto next = std::move(queue->front());
        queue->pop_front();
        return next;
    }

    void finish(const std::string& name) {
        _loads.erase(name);
        --_running;
    }

    /// Whoever waits hears that nothing comes.
    void giveUpAll() {
        _queues = {};
        for (const auto& [name, load] : std::exchange(_loads, {})) {
            load->dispose();
            load->requestData()->callFailCallbacks();
        }
    }

private:
    using Queue = std::deque<std::shared_ptr<Load>>;
    Queue& queueOf(Urgency urgency) { return _queues[size_t(urgency)]; }

    std::map<std::string, std::shared_ptr<Load>> _loads;
    std::array<Queue, 4> _queues; ///< By urgency.
    int _running = 0;
};

} // namespace services
