#pragma once

#include "game/ui/rewards/RewardEntry.h"

#include <deque>

namespace game::ui {

/// A card out of a chest.
struct ChestRewardQueueItem {
    std::shared_ptr<const RewardEntry> reward; ///< What is said beside the card.
    std::shared_ptr<Card3D> cardView;
    /// Takes the place of the card's face when the player got something else instead; else null.
    RewardEntry::ViewPtr refundCardView;
    std::shared_ptr<void> heldAmount; ///< The header doesn't tell what the card has not shown yet.
};

/// The rewards of a chest, a duel or a new level as cards in space, in an order that nobody knows. All cards exist from
/// the beginning; they belong to whoever shows them.
class ChestCardsAndInfoProvider {
public:
    /// With the player's quantities by artikul, cards show what he had before; the rewards are added there.
    explicit ChestCardsAndInfoProvider(
        const data::RewardList& rewards, std::map<int, int>* currentItemQuantitiesByArtikulId = nullptr);

    int length() const { return int(_queue.size()); }
    /// Null when none is left.
    const ChestRewardQueueItem* currentItem() const { return _queue.empty() ? nullptr : &_queue.front(); }
    void goToNextCard();

private:
    std::deque<ChestRewardQueueItem> _queue;
};

} // namespace game::ui
