#pragma once

#include "game/ui/cards/Card3D.h"

#include <vector>

namespace proto::main::dictionaryData {
class itemArtikul_Container;
}

namespace game::screens {

/// The strip of cards that rolls by before one of them is won: what else the chest might have given, by its chances.
/// It stands still while somebody moves it, and nobody measures its cards.
class RollRewardsCardsView : public toolkit::SmartDisplayObjectContainer {
public:
    static constexpr double CARD_WIDTH = 330; ///< With the gap.
    using CardPtr = ui::Card3D::CardPtr;
    using Container = proto::main::dictionaryData::itemArtikul_Container;

    /// Card 0 stands on our origin, the won one after so many others.
    void prepare(const Container& container, int fakeCardsToTarget, CardPtr actualCard);
    /// For who looks at this place: cards far from it fade.
    void updateCardsVisibility(double centerX);

    void resetFillSize() override {}
    void updateWrapSize() override {}
    void updateFillSize() override {}

protected:
    RollRewardsCardsView() = default;
    void initInstance() override;

private:
    void addCard(const CardPtr& card, int slot);

    std::vector<CardPtr> _cards;
};

} // namespace game::screens
