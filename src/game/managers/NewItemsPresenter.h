#pragma once

#include "game/core/GameManager.h"
#include "game/data/ItemData.h"
#include "game/navigation/Turn.h"

#include <set>
#include <vector>

namespace game::managers {

class TimerChestData;

/// Puts before the player what is new among the items: a chest that came and wants to be opened, a card that he never
/// had, one that can grow. Each waits for its turn in the queue of pop-ups; cards are only noted while somebody tracks
/// them, usually while a chest opens.
class NewItemsPresenter : public GameManager {
public:
    using ItemPtr = std::shared_ptr<data::ItemData>;

    static NewItemsPresenter& getInstance();

    /// The player wishes to open it. Its new cards are shown afterwards, and so are chests that come meanwhile.
    void openContainerWindow(const ItemPtr& chest, std::shared_ptr<const TimerChestData> timerChest = nullptr);
    void startTrackingUpgrades();
    /// For who shows them himself.
    std::vector<int> getAndClearNewItemsForAvatar(int cultId);

protected:
    NewItemsPresenter() = default;
    void handleInit() override;

private:
    void handleNewItem(const platform::Event& event);
    void handleItemRemoved(const platform::Event& event);
    void addNewChest(const ItemPtr& chest);
    void trackUpgrades(const data::ItemData& item, int deltaQuantity);

    void showOwnCards(const navigation::Turn& turn);
    void queueCardWindows();
    void queueChests();
    void showOpenChestWindows(const navigation::Turn& turn);
    void showUpgradeSpellWindows(const navigation::Turn& turn);
    void showNewCardWindows(const navigation::Turn& turn);

    bool _isTracking = false;
    std::set<int> _newUpgradableArtikulIds;
    std::vector<int> _newCardsArtikulIds;
    std::vector<ItemPtr> _newChests;
};

} // namespace game::managers
