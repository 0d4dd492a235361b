#pragma once

#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/data/ItemData.h"

#include <map>
#include <vector>

namespace proto::common {
class ArtifactInfoFull;
}
namespace proto::items {
class getUserItemsInfo_Response;
}

namespace game::managers {

/// A rune or a pet that an avatar class wears.
struct EquippedRuneData {
    int slotId;
    std::shared_ptr<data::ItemData> itemData;
};

/// What the player owns, as the server tells it: all at the start of a session, then each change.
class ItemsManager : public GameManager {
public:
    static constexpr std::string_view EQUIPPED_RUNES_AND_PETS_CHANGED = "equippedRunesChanged";

    using EquippedRunes = std::vector<EquippedRuneData>;

    static ItemsManager& getInstance();

    EquippedRunes getEquippedRunes(int cultId) const { return find(_equippedRunesByCultId, cultId); }
    EquippedRunes getEquippedPets(int cultId) const { return find(_equippedPetsByCultId, cultId); }

protected:
    ItemsManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    using ByCultId = std::map<int, EquippedRunes>;

    static EquippedRunes find(const ByCultId& all, int cultId);
    void handleUserItems(const proto::items::getUserItemsInfo_Response& answer);
    void handleRuneEquipped(Message* event);
    void handleRuneUnequipped(Message* event);

    ByCultId _equippedRunesByCultId;
    ByCultId _equippedPetsByCultId;
};

} // namespace game::managers
