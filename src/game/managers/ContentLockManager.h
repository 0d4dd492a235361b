#pragma once

#include "game/core/GameManager.h"
#include "game/navigation/PopupWindowManager.h"

#include <set>

namespace proto::main {
class ContentUnlockedEvent;
}

namespace game::managers {

/// Parts of the game that open as the player gets on.
struct ContentLockConsts {
    static constexpr int PVP = 2;
    static constexpr int GLOBAL_ISLE = 6;
    static constexpr int USER_INFO = 7;
    static constexpr int SHOP = 8;
    static constexpr int RATING = 9;
    static constexpr int MEDALS = 10;
    static constexpr int SLOTS = 11;
    static constexpr int ARENA = 12;
    static constexpr int TOWNHALL = 14;
    static constexpr int CONSUMABLES = 15;
    static constexpr int TOURNEY = 16;
    static constexpr int DAILY_QUESTS = 17;
    static constexpr int PERSONAL_ISLE = 18;
    static constexpr int FIGHT_BUTTON = 19;
    static constexpr int VIRAL = 20;
    static constexpr int COUNTER_LIVES = 21;
    static constexpr int COUNTER_COINS = 22;
    static constexpr int COUNTER_RUBIES = 23;
    static constexpr int COUNTER_SOULS = 24;
    static constexpr int TOURNAMENT = 25;
    static constexpr int SUBSCRIPTIONS = 26;
    static constexpr int NEWS = 27;
    static constexpr int SHOP_IN_UPGRADE_WINDOW = 28;
    static constexpr int FAST_BUY_CHEST = 29;
    static constexpr int RUNES = 30;
    static constexpr int GIFTS = 31;
    static constexpr int DAILY_REWARDS = 32;
    static constexpr int PETS = 33;
    static constexpr int REWARDED_VIDEO = 34;
    static constexpr int MINI_RATING = 35;
};

/// What is still closed to the player. The server closes at the start of a session and opens while it runs.
class ContentLockManager : public GameManager {
public:
    static constexpr std::string_view CONTENT_LOCKS_CHANGED = "contentLocksChanged";

    static ContentLockManager& getInstance();

    bool isLocked(int lockId) const { return _lockedContent.contains(lockId); }
    bool canOpenScreen(const std::string& screenName) const;
    /// Tells the player why not.
    bool checkCanOpenScreenAndShowWindow(const std::string& screenName);

    /// From the answer that a session begins with.
    void setStartUserInfo(const std::set<int>& contentLocks);

    /// Shows the daily rewards when they open; set by the manager that has them.
    void setDailyRewardsPopup(navigation::PopupWindowManager::Show popup) { _dailyRewardsPopup = std::move(popup); }

protected:
    ContentLockManager() = default;
    void handleInit() override;

private:
    void handleContentUnlocked(const proto::main::ContentUnlockedEvent& event);

    std::set<int> _lockedContent;
    navigation::PopupWindowManager::Show _dailyRewardsPopup;
};

} // namespace game::managers
