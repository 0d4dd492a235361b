#include "game/ui/rewards/ChestCardsAndInfoProvider.h"

#include "game/ui/header/Header.h"
#include "platform/Random.h"

namespace game::ui {

ChestCardsAndInfoProvider::ChestCardsAndInfoProvider(
    const data::RewardList& rewards, std::map<int, int>* currentItemQuantitiesByArtikulId) {
    for (const auto& reward : RewardEntry::readCards(rewards, currentItemQuantitiesByArtikulId))
        _queue.push_back({reward, reward->createCard3D(), reward->createRefundCard(),
            reward->resourceId() == 0 ? nullptr : Header::holdAmounts(reward->resourceId())});
    platform::Random::shuffle(_queue);
}

void ChestCardsAndInfoProvider::goToNextCard() {
    if (!_queue.empty())
        _queue.pop_front();
}

} // namespace game::ui
