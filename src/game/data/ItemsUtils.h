#pragma once

#include "game/data/ItemData.h"

#include <memory>

namespace proto::main::dictionaryData {
class RuneLevel;
class itemArtikul_ArtikulLevel;
} // namespace proto::main::dictionaryData

namespace game::data {

/// Rules over the kinds of items.
class ItemsUtils {
public:
    using ItemPtr = std::shared_ptr<ItemData>;
    using ArtikulLevel = proto::main::dictionaryData::itemArtikul_ArtikulLevel;
    using RuneLevelPtr = std::shared_ptr<const proto::main::dictionaryData::RuneLevel>;

    /// An item that nobody owns: a reward, a card that is looked at.
    static ItemPtr generateItemDataFromArtikul(int artikulId);
    static ItemPtr generateItemDataWithLevel(int artikulId, int level);
    static bool isStackable(int artikulId);

    // Null when there is no such level: the item is at its highest.
    static const ArtikulLevel* findLevel(const ItemData& item, int level);
    static const ArtikulLevel* getNextLevel(const ItemData& item) { return findLevel(item, item.level() + 1); }
    static RuneLevelPtr findRuneLevel(const ItemData& item, int level);
    static RuneLevelPtr getNextRuneLevel(const ItemData& item) { return findRuneLevel(item, item.level() + 1); }
    static int getTotalRuneLevels(const ItemData& item);
    /// What the skills of a player with this much power gain with it, by id.
    static std::vector<int> getSkillsDeltaForNextLevel(const ArtikulLevel& nextLevel, int power);
    static constexpr int SKILL_POWER = 51;

    static constexpr int PET_LEVEL_COLLECTED = 2;
    static bool isPetCollected(const ItemData& item) { return item.level() == PET_LEVEL_COLLECTED; }
    static bool isPetSlot(int slotId) { return slotId >= 23 && slotId <= 40; }
    /// How many runes, or pets, an avatar can wear.
    static int countPlaces(int cultId, bool ofPets);
    /// A free one or not: the avatar can wear such things.
    static bool hasPlaceFor(int cultId, const ItemData& item);

    /// The order of shops: the cheapest first, by the rarer resources before the common ones.
    static bool isBeforeInShop(const ItemData& item1, const ItemData& item2);
};

} // namespace game::data
