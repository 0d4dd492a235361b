#include "game/core/GameManager.h"

#include "corelib/Logger.h"
#include "game/core/Core.h"

namespace game::core {

using corelib::Logger;

void GameManager::init(Handler completeHandler) {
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
    for (const auto& end : std::exchange(_endsOfListening, {}))
        end();
    handleDeinit();
    _isStarted = _isCompleted = false;
    _completeHandler = nullptr;
}

void GameManager::listen(
    platform::EventDispatcher& sender, std::string_view type, const platform::EventHandler& handler, int priority) {
    sender.addEventListener(type, handler, priority);
    _endsOfListening.push_back([weak = sender.weak_from_this(), type, handler] {
        if (const auto alive = std::static_pointer_cast<platform::EventDispatcher>(weak.lock()))
            alive->removeEventListener(type, handler);
    });
}

void GameManager::listenToServer(int moduleId, const connection::AllEventsCallback& handler) {
    Core::connection().addModuleAllEventsHandler(moduleId, handler);
    _endsOfListening.push_back([=] { Core::connection().removeModuleAllEventHandler(moduleId, handler); });
}

void GameManager::listenToServer(int moduleId, int eventId, const connection::EventCallback& handler) {
    Core::connection().addModuleEventHandler(moduleId, eventId, handler);
    _endsOfListening.push_back([=] { Core::connection().removeModuleEventHandler(moduleId, eventId, handler); });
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
