#pragma once

#include "game/ui/cards/Card3D.h"

namespace game::data {
class ItemData;
}
namespace proto::main::dictionaryData {
class Avatar;
class Spell;
} // namespace proto::main::dictionaryData

namespace game::ui {

/// The one place that knows which card stands for what the player owns, is given or can buy. Each is made flat, and in
/// space with the back that belongs to it.
class CardsFactory {
public:
    using CardPtr = Card3D::CardPtr;
    using Card3DPtr = std::shared_ptr<Card3D>;
    using ItemPtr = std::shared_ptr<data::ItemData>;
    using SpellPtr = std::shared_ptr<const proto::main::dictionaryData::Spell>;
    using AvatarPtr = std::shared_ptr<const proto::main::dictionaryData::Avatar>;

    static CardPtr createCardForResource(int resourceId, int amount);
    static Card3DPtr createCard3DForResource(int resourceId, int amount);
    /// Spell cards show how many the player has and can show that so many come; others print the number.
    static CardPtr createCardForItem(const ItemPtr& itemData, int deltaQuantity);
    static Card3DPtr createCard3DForItem(const ItemPtr& itemData, int deltaQuantity);
    static CardPtr createCardForSpell(const SpellPtr& spell);
    static Card3DPtr createCard3DForSpell(const SpellPtr& spell);
    static CardPtr createCardForIntervalReward(int intervalRewardId);
    static Card3DPtr createCard3DForIntervalReward(int intervalRewardId);
    static CardPtr createCardForSlotTickets(int slotTicketsCount);
    static Card3DPtr createCard3DForSlotTickets(int slotTicketsCount);
    static CardPtr createCardForSkin(const AvatarPtr& avatar);
    static Card3DPtr createCard3DForSkin(const AvatarPtr& avatar);
};

} // namespace game::ui
