#include "game/navigation/PopupWindowManager.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "game/navigation/ScreenManager.h"
#include "platform/Guard.h"

#include <algorithm>

namespace game::navigation {

using corelib::Logger;

namespace {

std::string describe(const std::string& what, PopupWindowTypes type, size_t length) {
    return what + ". Type: " + std::to_string(int(type)) + ", queue length: " + std::to_string(length);
}

} // namespace

PopupWindowManager& PopupWindowManager::getInstance() {
    static const auto instance = platform::create<PopupWindowManager>();
    return *instance;
}

void PopupWindowManager::activate() {
    ScreenManager::getInstance().addEventListener(ScreenManager::SCREEN_CHANGED, {this, &PopupWindowManager::tryShow});
    corelib::DebugCommand::registerCallback("popup", whileAlive([this](const corelib::Console::Arguments&) {
        std::string kinds;
        for (const auto& popup : _popupsQueue)
            kinds += (kinds.empty() ? "" : ", ") + std::to_string(int(popup.type));
        Logger::logInfo(this, std::string("Displaying popup: ") + (_turns > 0 ? "true" : "false") +
                                  ", last popup type: " + std::to_string(int(_lastShownPopupType)));
        Logger::logInfo(this, "Popup queue: " + kinds);
        return true;
    }));
}

void PopupWindowManager::handleDeinit() {
    _popupsQueue.clear();
    ++_session; // Turns that end later belong to the past.
    _turns = 0;
}

void PopupWindowManager::addPopupToQueue(PopupWindowTypes type, Show show) {
    const Popup popup{type, std::move(show)};
    if (std::ranges::count(_popupsQueue, popup) > 0)
        return;
    _popupsQueue.insert(std::ranges::upper_bound(_popupsQueue, type, {}, &Popup::type), popup);
    Logger::logInfo(this, describe("Added popup to queue", type, _popupsQueue.size()));
    tryShow();
}

void PopupWindowManager::removePopupFromQueue(PopupWindowTypes type, const Show& show) {
    if (std::erase(_popupsQueue, Popup{type, show}) > 0)
        Logger::logInfo(this, describe("Removed popup from queue", type, _popupsQueue.size()));
}

void PopupWindowManager::tryShow() {
    const auto& screens = ScreenManager::getInstance();
    if (_turns > 0 || screens.isOpeningScreen())
        return;
    const auto popup = std::ranges::find_if(_popupsQueue, [&](const Popup& p) { return screens.admits(p.type); });
    if (popup != _popupsQueue.end())
        show(popup);
}

void PopupWindowManager::forceShowPopup(PopupWindowTypes type) {
    const auto popup = std::ranges::find(_popupsQueue, type, &Popup::type);
    if (_turns == 0 && popup != _popupsQueue.end())
        show(popup);
}

void PopupWindowManager::show(Queue::iterator place) {
    const Popup popup = std::move(*place);
    _popupsQueue.erase(place);
    Logger::logInfo(this, describe("Showing popup", popup.type, _popupsQueue.size()));
    platform::Guard::run([&] { popup.show(takeTurn(popup.type)); });
}

Turn PopupWindowManager::takeTurn(PopupWindowTypes type) {
    ++_turns;
    _lastShownPopupType = type;
    const auto end = [this, session = _session] {
        if (session != _session)
            return;
        --_turns;
        tryShow();
    };
    return {"popup " + std::to_string(int(type)), platform::Callback<void()>{this, end}};
}

} // namespace game::navigation
