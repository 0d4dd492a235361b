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
    corelib::DebugCommand::registerCallback("popup",
        {this, [this](const corelib::Console::Arguments&) {
             std::string kinds;
             for (const auto& popup : _popupsQueue)
                 kinds += (kinds.empty() ? "" : ", ") + std::to_string(int(popup.type));
             Logger::logInfo(this, std::string("Displaying popup: ") + (_isDisplayingPopup ? "true" : "false") +
                                       ", last popup type: " + std::to_string(int(_lastShownPopupType)));
             Logger::logInfo(this, "Popup queue: " + kinds);
             return true;
         }});
}

void PopupWindowManager::handleDeinit() {
    _popupsQueue.clear();
    _isDisplayingPopup = false;
}

void PopupWindowManager::addPopupToQueue(PopupWindowTypes type, Show callback) {
    const Popup popup{type, std::move(callback)};
    if (std::find(_popupsQueue.begin(), _popupsQueue.end(), popup) == _popupsQueue.end()) {
        const auto place = std::upper_bound(_popupsQueue.begin(), _popupsQueue.end(), type,
            [](PopupWindowTypes added, const Popup& queued) { return added < queued.type; });
        _popupsQueue.insert(place, popup);
        Logger::logInfo(this, describe("Added popup to queue", type, _popupsQueue.size()));
        if (_popupsQueue.size() == 1)
            tryShow();
    }
    raise(NEW_POPUP_ADDED, type);
}

void PopupWindowManager::popupClosed(PopupWindowTypes type, const Show& callback) {
    _isDisplayingPopup = false;
    removePopupFromQueue(type, callback);
    tryShow();
}

void PopupWindowManager::removePopupFromQueue(PopupWindowTypes type, const Show& callback) {
    std::erase(_popupsQueue, Popup{type, callback});
    Logger::logInfo(this, describe("Removed popup from queue", type, _popupsQueue.size()));
}

void PopupWindowManager::tryShowNextPopup() {
    if (std::exchange(_isDisplayingPopup, false))
        tryShow();
}

void PopupWindowManager::forceShowPopup(PopupWindowTypes type) {
    const auto popup =
        std::find_if(_popupsQueue.begin(), _popupsQueue.end(), [&](const Popup& p) { return p.type == type; });
    if (!_isDisplayingPopup && popup != _popupsQueue.end())
        show(*popup);
}

void PopupWindowManager::tryShow() {
    const auto& screens = ScreenManager::getInstance();
    if (!_isDisplayingPopup && !_popupsQueue.empty() && screens.currentScreenName() == ScreenManager::MAIN &&
        !screens.isOpeningScreen())
        show(_popupsQueue.front());
}

void PopupWindowManager::show(Popup popup) { // A copy: the queue may change under it.
    _isDisplayingPopup = true;
    _lastShownPopupType = popup.type;
    Logger::logInfo(this, describe("Showing popup", popup.type, _popupsQueue.size()));
    if (!platform::Guard::run([&] { popup.callback(); }))
        popupClosed(popup.type, popup.callback); // Nobody else would say so.
}

} // namespace game::navigation
