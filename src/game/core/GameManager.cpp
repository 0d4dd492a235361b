#include "game/core/GameManager.h"

#include "corelib/Logger.h"

namespace game::core {

using corelib::Logger;

void GameManager::init(platform::Callback<void()> completeHandler) {
    _isStarted = true;
    _isCompleted = false;
    _completeHandler = std::move(completeHandler);
    Logger::logInfo(this, "initialization started");
    handleInit();
}

void GameManager::completeInit() {
    if (_isCompleted || !_isStarted)
        return;
    _isCompleted = true;
    Logger::logInfo(this, "initialization completed");
    // The handler starts the managers behind this one: they exist before anybody hears what was held back.
    std::exchange(_completeHandler, nullptr)();
    deliverPendingEvents();
}

void GameManager::deinit() {
    Logger::logInfo(this, "deinit called");
    handleDeinit();
    _isStarted = _isCompleted = false;
    _completeHandler = nullptr;
}

void GameManager::raise(std::string_view type, std::any data) {
    raise(std::make_shared<platform::Event>(type, false, std::move(data)));
}

void GameManager::raise(std::shared_ptr<platform::Event> event) {
    if (_isCompleted)
        dispatchEvent(*event);
    else
        _pendingEvents.push_back(std::move(event));
}

void GameManager::deliverPendingEvents() {
    while (_isCompleted && !_pendingEvents.empty()) { // A listener may end the session.
        const auto event = _pendingEvents.front();
        _pendingEvents.erase(_pendingEvents.begin());
        dispatchEvent(*event);
    }
}

} // namespace game::core
