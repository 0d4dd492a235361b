#pragma once

#include "game/ui/rewards/RewardEntry.h"

#include <deque>

namespace game::ui {

/// Hands out views of a list of rewards, one after the other, kind by kind. Whoever takes one owns it.
///
///     RewardItemViewsProvider views(news.rewards());
///     while (views.length() > 0)
///         row->add<RewardSlot>(views.createNextView());
class BaseRewardViewProvider {
public:
    using ViewPtr = RewardEntry::ViewPtr;

    virtual ~BaseRewardViewProvider() = default;

    /// How many are left.
    int length() const { return int(_entries.size()); }
    /// Null when none is left.
    ViewPtr createNextView();
    // Of the one that comes next; empty when none does.
    std::string getNextRewardName() const { return _entries.empty() ? "" : _entries.front()->name(); }
    std::string getNextRewardTakenText() const { return _entries.empty() ? "" : _entries.front()->takenText(); }

protected:
    explicit BaseRewardViewProvider(const RewardEntry::List& entries) : _entries(entries.begin(), entries.end()) {}
    virtual ViewPtr createView(const RewardEntry& entry) const = 0;

private:
    std::deque<std::shared_ptr<const RewardEntry>> _entries;
};

} // namespace game::ui
