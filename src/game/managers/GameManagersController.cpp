#include "game/managers/GameManagersController.h"

#include "corelib/Logger.h"
#include "game/managers/ABTestsManager.h"
#include "game/managers/ActivityManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/MilestonesManager.h"
#include "game/managers/PopupWindowManager.h"
#include "game/managers/ScreenManager.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserManager.h"
#include "platform/Guard.h"

namespace game::managers {

namespace {

/// In the order of their start.
std::vector<GameManager*> managersInOrder() {
    return {
        &ContentLockManager::getInstance(), &TriggersManager::getInstance(),   &UserManager::getInstance(),
        &ActivityManager::getInstance(),    &ScreenManager::getInstance(),     &PopupWindowManager::getInstance(),
        &ABTestsManager::getInstance(),     &MilestonesManager::getInstance(),
    };
}

} // namespace

GameManagersController& GameManagersController::getInstance() {
    static const auto instance = platform::create<GameManagersController>(managersInOrder());
    return *instance;
}

void GameManagersController::init(platform::Callback<void()> completeHandler) {
    if (_isStarting)
        return;
    if (_areAllInited) {
        completeHandler();
        return;
    }
    _completeHandler = std::move(completeHandler);
    _isStarting = true;
    _next = 0;
    initNextGameManager();
}

void GameManagersController::initNextGameManager() {
    if (!_isStarting)
        return;
    if (_next == _managers.size())
        finish();
    else
        _managers[_next++]->init({this, &GameManagersController::initNextGameManager});
}

void GameManagersController::finish() {
    corelib::Logger::logInfo(this, "all managers are complete");
    _areAllInited = true;
    _isStarting = false;
    for (auto* manager : _managers) {
        platform::Guard::run([&] { manager->activate(); }); // One that fails must not keep the player out.
        if (!_areAllInited)
            return; // It has ended the session.
    }
    std::exchange(_completeHandler, nullptr)();
    if (_areAllInited)
        dispatchEventWith(EVENT_ALL_MANAGERS_ACTIVATED);
}

void GameManagersController::deinit() {
    _areAllInited = _isStarting = false;
    for (auto* manager : _managers)
        if (manager->inited())
            manager->deinit();
}

} // namespace game::managers
