#pragma once

#include <vector>

namespace proto::common {
class Reward;
class RefundedReward;
} // namespace proto::common

namespace game::data {

/// A list of rewards as messages and records hold it, plain or with refunds.
class RewardList {
public:
    template <class List>
    RewardList(const List& rewards) {
        for (const auto& reward : rewards)
            add(reward);
    }

    struct Entry {
        const proto::common::Reward* reward;
        const proto::common::RefundedReward* refunded; ///< Null for a plain one.
    };
    const std::vector<Entry>& entries() const { return _entries; }

private:
    void add(const proto::common::Reward& reward) { _entries.push_back({&reward, nullptr}); }
    void add(const proto::common::RefundedReward& reward);

    std::vector<Entry> _entries;
};

} // namespace game::data
