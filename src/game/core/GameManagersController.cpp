#include "game/core/GameManagersController.h"

#include "corelib/Logger.h"
#include "game/core/Core.h"
#include "platform/Guard.h"

namespace game::core {

GameManagersController& GameManagersController::getInstance() {
    static const auto instance = platform::create<GameManagersController>();
    return *instance;
}

void GameManagersController::init(std::vector<GameManager*> managers, platform::Callback<void()> completeHandler) {
    if (_isStarting)
        return;
    if (_areAllInited) {
        completeHandler();
        return;
    }
    _managers = std::move(managers);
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
    if (_isRefreshDue)
        refresh();
}

void GameManagersController::refresh() {
    _isRefreshDue = _isStarting;
    if (_areAllInited)
        Core::connection().refresh([this] {
            for (auto* manager : _managers)
                manager->refresh();
        });
}

void GameManagersController::deinit() {
    _areAllInited = _isStarting = _isRefreshDue = false;
    // Also those whose turn to start has not come: the others may have told them something already.
    for (auto* manager : _managers)
        manager->deinit();
}

} // namespace game::core
