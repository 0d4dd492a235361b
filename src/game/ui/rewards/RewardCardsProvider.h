#pragma once

#include "game/ui/rewards/BaseRewardViewProvider.h"

namespace game::ui {

/// Rewards as flat cards. What has none is left out: rating, avatars, content that opens.
class RewardCardsProvider final : public BaseRewardViewProvider {
public:
    explicit RewardCardsProvider(const data::RewardList& rewards) : BaseRewardViewProvider(cardsOf(rewards)) {}

private:
    static RewardEntry::List cardsOf(const data::RewardList& rewards) {
        auto entries = RewardEntry::read(rewards);
        std::erase_if(entries, [](const auto& entry) { return !entry->hasCard(); });
        return entries;
    }
    ViewPtr createView(const RewardEntry& entry) const override { return entry.createCard(); }
};

} // namespace game::ui
