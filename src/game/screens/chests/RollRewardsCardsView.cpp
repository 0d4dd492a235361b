#include "game/screens/chests/RollRewardsCardsView.h"

#include "game/managers/ItemsManager.h"
#include "game/ui/cards/CardsFactory.h"
#include "game/ui/rewards/RewardEntry.h"
#include "platform/Random.h"
#include "proto/dictionary/items.pb.h"

#include <algorithm>

namespace game::screens {

using platform::Random;

namespace {

constexpr int ADDITIONAL_CARDS = 4; // On each side, so that the strip never ends.

const proto::common::Reward& chooseReward(const RollRewardsCardsView::Container& container) {
    int total = 0;
    for (const auto& each : container.roll_rewards())
        total += each.prob();
    int left = Random::below(total);
    for (const auto& each : container.roll_rewards())
        if ((left -= each.prob()) < 0)
            return each.reward();
    return container.roll_rewards().rbegin()->reward();
}

/// One that could have been won, as the player would see it among his own.
RollRewardsCardsView::CardPtr createFakeCard(
    const RollRewardsCardsView::Container& container, std::map<int, int> quantitiesByArtikulId) {
    const auto reward = ui::RewardEntry::readCards(std::vector{chooseReward(container)}, &quantitiesByArtikulId);
    return reward.empty() ? ui::CardsFactory::createCardForSpell(nullptr) : reward.front()->createCard();
}

} // namespace

void RollRewardsCardsView::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(0, 0);
    setRenderByLayersEnabled(true);
}

void RollRewardsCardsView::prepare(const Container& container, int fakeCardsToTarget, CardPtr actualCard) {
    const auto former = std::exchange(_cards, {}); // Their pictures stay loaded until the new ones have them.
    removeAllChildren();
    const auto quantities = managers::ItemsManager::getInstance().getAllItemsQuantities();
    for (int slot = -ADDITIONAL_CARDS; slot <= fakeCardsToTarget + ADDITIONAL_CARDS; ++slot)
        addCard(slot == fakeCardsToTarget ? actualCard : createFakeCard(container, quantities), slot);
    for (const auto& card : former)
        if (!card->parent()) // The won one stands elsewhere.
            card->dispose();
    updateCardsVisibility(0);
}

void RollRewardsCardsView::addCard(const CardPtr& card, int slot) {
    card->setPosition(slot * CARD_WIDTH - ui::Card3D::CARD_WIDTH / 2, 0);
    card->updateSize();
    addChild(card);
    _cards.push_back(card);
}

void RollRewardsCardsView::updateCardsVisibility(double centerX) {
    for (const auto& card : _cards) {
        const double slotsAway = std::abs(centerX - card->x() - ui::Card3D::CARD_WIDTH / 2) / CARD_WIDTH;
        card->setAlpha(std::clamp(2 - slotsAway / 2, 0.0, 1.0)); // Whole up to two slots, gone from four on.
    }
}

} // namespace game::screens
