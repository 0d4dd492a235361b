#pragma once

#include "game/data/SelectedRuneData.h"
#include "game/managers/ItemsServerRequester.h"

#include <array>
#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

namespace proto::common {
class ArtifactInfoFull;
} // namespace proto::common
namespace proto::items {
class getUserItemsInfo_Response;
}

namespace game::managers {

/// A rune or a pet that an avatar wears.
struct EquippedRuneData {
    int slotId;
    std::shared_ptr<data::ItemData> itemData;
};

/// The player's bag, belt and equipment. All of it comes from the server: once at the start of a session, then by
/// events. A command that succeeds changes nothing here; its events do. Each change brings a new `ItemData`, so that
/// whoever holds the old one keeps what it was.
class ItemsManager : public ItemsServerRequester {
public:
    static constexpr std::string_view INVENTORY_CHANGED = "inventoryChanged";
    /// With a `NewItem`.
    static constexpr std::string_view NEW_ITEM = "newItem";
    /// With the artifact's id.
    static constexpr std::string_view ITEM_REMOVED = "itemRemoved";
    static constexpr std::string_view EQUIPPED_RUNES_AND_PETS_CHANGED = "equippedRunesChanged";
    static constexpr std::string_view WAIST_SLOT_UNLOCKED = "waistSlotUnlocked";

    using Items = std::vector<ItemPtr>;
    struct NewItem {
        ItemPtr itemData;
        int deltaQuantity;   ///< What has come; below 0 for what has gone.
        bool isWorn = false; ///< The player had it already: an avatar has put it on.
    };

    static ItemsManager& getInstance();

    // The best first.
    const Items& equipment() const { return _lists[EQUIPMENT]; } ///< Spell cards, and whatever has no list of its own.
    const Items& equipped() const { return _lists[EQUIPPED]; }
    const Items& elixirs() const { return _lists[ELIXIRS]; }
    const Items& runes() const { return _lists[RUNES]; }
    const Items& pets() const { return _lists[PETS]; }
    const Items& chests() const { return _lists[CHESTS]; }
    static bool isBefore(const ItemPtr& item1, const ItemPtr& item2);

    /// The player's card of this kind; null when he has none.
    ItemPtr getEquipmentByArtikul(int artikulId) const;
    /// Null for a free place on the belt.
    ItemPtr getItemDataBySlot(int slotId) const;
    int lastUnlockedWaistSlotId() const { return _lastUnlockedWaistSlotId; }
    std::vector<EquippedRuneData> getEquippedRunes(int cultId) const { return wornBy(_runesByCultId, cultId); }
    std::vector<EquippedRuneData> getEquippedPets(int cultId) const { return wornBy(_petsByCultId, cultId); }

    /// For who has chosen none: one that nobody wears, else one that an avatar wears; nothing when there is none.
    std::optional<data::SelectedRuneData> getAnyRune() const;
    /// One that an avatar wears, else one that could be worn.
    std::optional<data::SelectedRuneData> getAnyPet() const;
    /// For this avatar's free place: one that can go along with it at once, else any.
    std::optional<data::SelectedRuneData> getAnyPet(int cultId) const;

    /// Wherever they are.
    int getGrossItemsQuantityByArtikulId(int artikulId) const;
    /// Stacks count as one.
    int getGrossItemsQuantityByTypeId(int typeId) const;
    /// By artikul, without the belt and what avatars wear: to compare with later.
    std::map<int, int> getAllItemsQuantities() const;

    bool canBeUpgraded(const data::ItemData& item) const;
    /// Those that the player has do not take it to its highest level.
    bool areCopiesWanted(const data::ItemData& item) const;
    bool isMaxLevel(const data::ItemData& item) const;
    /// Nothing at the highest level.
    ResourcesData getUpgradePrice(const data::ItemData& item) const;

    ResourcesData unlockNextWaistSlotPrice() const;
    void unlockNextWaistSlot();

    /// How far the player has come with his pets.
    corelib::Properties getPropertiesForLogging() const;

    ManagerChangesIndicator& newElixirIndicator() { return *_newElixirIndicator; }
    ManagerChangesIndicator& chestsIndicator() { return *_chestsIndicator; }

    void refresh() override;

protected:
    ItemsManager() = default;
    void initInstance() override;
    void handleInit() override;

private:
    enum Kind { EQUIPMENT, EQUIPPED, ELIXIRS, RUNES, PETS, CHESTS, KINDS };
    using Worn = std::map<int, std::vector<EquippedRuneData>>;
    struct Quantities {
        std::unordered_map<int, int> byArtikulId;
        std::unordered_map<int, int> byTypeId;
    };

    static Kind kindOf(const data::ItemData& item);
    Worn& wornAs(const data::ItemData& item);
    static std::vector<EquippedRuneData> wornBy(const Worn& worn, int cultId);
    template <class Function>
    void forEachItem(Function function) const;
    const Quantities& quantities() const;

    void handleUserItems(const proto::items::getUserItemsInfo_Response& info);
    void handleLaterUserItems(const proto::items::getUserItemsInfo_Response& info);
    void unlockBelt(const proto::items::getUserItemsInfo_Response& info);
    void unlockBeltSlot(int slotId);
    void handleServerEvent(int eventId, Message* event);
    void addItem(const ItemPtr& item);
    void removeItem(int artifactId);
    void handleRuneEquipped(int cultId, int slotId, const proto::common::ArtifactInfoFull& info);
    void handleRuneUnequipped(int cultId, int artifactId);
    void announceNewItem(const ItemPtr& item, int previousQuantity);
    void handleInventoryChanged();
    void sendPetsProgress() const;
    void updateDictionary();

    std::array<Items, KINDS> _lists;
    std::map<int, ItemPtr> _waistItemsBySlot;
    Worn _runesByCultId;
    Worn _petsByCultId;
    int _lastUnlockedWaistSlotId = 0;
    mutable std::shared_ptr<const Quantities> _quantities; ///< Null: to be counted anew.
    std::shared_ptr<ManagerChangesIndicator> _newElixirIndicator = platform::create<ManagerChangesIndicator>();
    std::shared_ptr<ManagerChangesIndicator> _chestsIndicator = platform::create<ManagerChangesIndicator>();
};

} // namespace game::managers
