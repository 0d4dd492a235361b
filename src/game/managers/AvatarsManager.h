#pragma once

#include "game/core/GameManager.h"

#include <map>
#include <vector>

namespace game::managers {

/// The avatars that the player may fight as, one a cult. Each has its cards, and is playable once the player has them
/// all. Everything here follows from the dictionary and the bag.
class AvatarsManager : public GameManager {
public:
    static constexpr std::string_view AVATARS_DATA_CHANGED = "avatarsDataChanged";

    static AvatarsManager& getInstance();

    /// In the order in which they are shown.
    const std::vector<int>& cultIdsWithAvatars() const { return _cultIdsWithAvatars; }
    /// The player has all of its cards.
    bool canBeEquipped(int cultId) const { return stateOf(cultId).canBeEquipped; }
    /// It has been trained on the map: in the arena and in tournaments it meets others.
    bool mayMeetOthers(int cultId) const;
    /// One of its cards can grow now.
    bool canBeUpgraded(int cultId) const { return stateOf(cultId).canBeUpgraded; }
    /// Of some card of any avatar the player has too few, or none.
    bool areCardsWanted() const;
    int getCultCollectedItems(int cultId) const { return stateOf(cultId).collectedItems; }
    int getTotalCultItems(int cultId) const;
    static constexpr int NO_CULT = -1;
    /// Whose card it is.
    int findCultIdByArtikulId(int artikulId) const;

    /// Any card of any avatar can grow now.
    ManagerChangesIndicator& upgradesAvailableIndicator() { return *_upgradesAvailableIndicator; }

    /// The player goes on as this avatar, in the look that it wears unless another is named. Without all of its cards
    /// it fails at once.
    void equipAvatar(int cultId, int gender = -1, Handler succeeded = {}, Handler failed = {});

protected:
    AvatarsManager() = default;
    void handleInit() override;

private:
    struct State {
        int collectedItems = 0;
        bool canBeEquipped = false;
        bool canBeUpgraded = false;
        bool areCardsWanted = false;
    };
    State stateOf(int cultId) const;
    void update();

    std::vector<int> _cultIdsWithAvatars;
    std::map<int, State> _states; ///< By cult.
    std::shared_ptr<ManagerChangesIndicator> _upgradesAvailableIndicator = platform::create<ManagerChangesIndicator>();
};

} // namespace game::managers
