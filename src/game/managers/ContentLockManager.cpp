#include "game/managers/ContentLockManager.h"

#include "corelib/Logger.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/main.pb.h"

#include <algorithm>

namespace game::managers {

using navigation::IPlayerWindows;
using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;
using navigation::ScreenManager;
namespace main = proto::main;

namespace {

int lockOfScreen(const std::string& screenName) {
    static const std::map<std::string, int> locks{
        {ScreenNames::SHOP, ContentLockConsts::SHOP},
        {ScreenNames::MEDALS, ContentLockConsts::MEDALS},
        {ScreenNames::TOURNAMENT, ContentLockConsts::TOURNAMENT},
        {ScreenNames::NEWS, ContentLockConsts::NEWS},
        {ScreenNames::MINI_RATINGS, ContentLockConsts::MINI_RATING},
        {ScreenNames::MINI_RATINGS_PROGRESS, ContentLockConsts::MINI_RATING},
        {ScreenNames::MINI_RATINGS_REWARDS, ContentLockConsts::MINI_RATING},
    };
    const auto found = locks.find(screenName);
    return found == locks.end() ? 0 : found->second;
}

} // namespace

ContentLockManager& ContentLockManager::getInstance() {
    static const auto instance = platform::create<ContentLockManager>();
    return *instance;
}

void ContentLockManager::handleInit() {
    ScreenManager::getInstance().setGate({this, &ContentLockManager::checkCanOpenScreenAndShowWindow});
    listenToServer(
        main::ModId::MODULE_ID, main::EventIds::CONTENT_UNLOCKED, {this, &ContentLockManager::handleContentUnlocked});
    completeInit();
}

bool ContentLockManager::canOpenScreen(const std::string& screenName) const {
    return !isLocked(lockOfScreen(screenName));
}

bool ContentLockManager::checkCanOpenScreenAndShowWindow(const std::string& screenName) {
    if (canOpenScreen(screenName))
        return true;
    const int lockId = lockOfScreen(screenName);
    corelib::Logger::logInfo(this, "Screen is locked. contentLockId: " + std::to_string(lockId));
    IPlayerWindows::getInstance().showLockedContent(lockId);
    return false;
}

void ContentLockManager::setStartUserInfo(const std::set<int>& contentLocks) {
    if (std::exchange(_lockedContent, contentLocks) != contentLocks)
        raise(CONTENT_LOCKS_CHANGED);
}

void ContentLockManager::handleContentUnlocked(const main::ContentUnlockedEvent& event) {
    for (const int lockId : event.content_ids())
        _lockedContent.erase(lockId);
    // Not before: the gifts are in the shop, which may open with them.
    if (std::ranges::count(event.content_ids(), ContentLockConsts::DAILY_REWARDS) > 0 && _dailyRewardsPopup)
        PopupWindowManager::getInstance().addPopupToQueue(PopupWindowTypes::TYPE_LOGIN_REWARDS, _dailyRewardsPopup);
    raise(CONTENT_LOCKS_CHANGED);
}

} // namespace game::managers
