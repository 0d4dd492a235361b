#include "game/navigation/ScreenManager.h"

#include "corelib/Logger.h"
#include "corelib/console/Console.h"
#include "platform/Guard.h"
#include "services/analytics/Analytics.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

#include <algorithm>

namespace game::navigation {

using corelib::Logger;

namespace {

/// Whoever opened the screen before is to be told that it is his no more, once the next one has it.
platform::Callback<void()> exchangeParams(IScreen& screen, std::shared_ptr<BaseScreenParams> params) {
    auto closed = screen.takeCloseCallback();
    screen.applyParams(std::move(params));
    return closed;
}

} // namespace

ScreenManager& ScreenManager::getInstance() {
    static const auto instance = platform::create<ScreenManager>();
    return *instance;
}

void ScreenManager::handleInit() {
    corelib::Console::registerCommand("screen", whileAlive([this](const corelib::Console::Arguments& words) {
        if (words.size() == 2 && words[0] == "open")
            return openScreenByName(words[1]);
        if (words.size() == 2 && words[0] == "close")
            closeScreenByName(words[1]);
        else if (words.size() == 1 && words[0] == "back")
            handleBackButton();
        else
            return false;
        return true;
    }));
    completeInit();
}

std::string ScreenManager::currentScreenName() const {
    return _openedScreens.empty() ? "" : _openedScreens.back()->screenName();
}

void ScreenManager::logCall(const std::string& call, const std::string& name) {
    std::string opened;
    for (const auto& screen : _openedScreens)
        opened += (opened.empty() ? "" : ", ") + screen->screenName();
    Logger::logInfo(this, call + "(), name: " + name + "; opened screens: " + opened);
}

ScreenManager::Screens::iterator ScreenManager::find(const std::string& name) {
    return std::find_if(
        _openedScreens.begin(), _openedScreens.end(), [&](const auto& screen) { return screen->screenName() == name; });
}

bool ScreenManager::openScreenByName(const std::string& name, std::shared_ptr<BaseScreenParams> params) {
    logCall("openScreenByName", name);
    toolkit::TooltipOrganizer::hideCurrentTooltip();
    if (_isEnding || !_container) // Not into the next session, and not before there is a stage.
        return false;
    if (_gate && !_gate(name))
        return false;
    if (!_factory->canCreate(name, params.get())) {
        Logger::logError(this, "Screen " + name + " can't be opened like this");
        return false;
    }
    if (_openedScreens.empty() && isOpeningScreen()) // All others lie above the first one: it is not given up.
        putOnTop(*std::exchange(_change, Change()));
    if (currentScreenName() == name) {
        exchangeParams(*_openedScreens.back(), std::move(params))();
        return true;
    }
    changeTo({name, std::move(params)});
    return true;
}

/// One that is under way takes another end.
void ScreenManager::changeTo(Change change) {
    const auto dropped = std::exchange(_change, std::move(change));
    if (!dropped)
        _container->hideScreen({this, &ScreenManager::handleHidden});
    else if (dropped->params) // A screen that was to come and never does is gone like any other.
        dropped->params->closeCallback();
}

void ScreenManager::handleHidden() {
    finishLeaving();
    const auto change = std::exchange(_change, std::nullopt);
    if (!change)
        return; // The session has ended.
    platform::Callback<void()> replaced;
    if (!change->name.empty())
        replaced = putOnTop(*change);
    showTop();
    replaced();
}

/// Answers who is still to hear that the screen is his no more.
platform::Callback<void()> ScreenManager::putOnTop(const Change& change) {
    platform::Callback<void()> replaced;
    platform::Guard::run([&] { // If it can't be made, the player is back where he was.
        const auto known = find(change.name);
        if (known != _openedScreens.end())
            std::rotate(known, known + 1, _openedScreens.end());
        else
            _openedScreens.push_back(_factory->create(change.name));
        replaced = exchangeParams(*_openedScreens.back(), change.params);
    });
    return replaced;
}

void ScreenManager::showTop() {
    _container->showScreen(_openedScreens.empty() ? nullptr : _openedScreens.back());
    if (!_openedScreens.empty())
        services::Analytics::screen(currentScreenName());
    raise(SCREEN_CHANGED, currentScreenName());
}

void ScreenManager::closeScreenByName(const std::string& name) {
    logCall("closeScreenByName", name);
    toolkit::TooltipOrganizer::hideCurrentTooltip();
    const auto place = find(name);
    if (place != _openedScreens.end())
        close(place);
}

void ScreenManager::close(Screens::iterator place) {
    const auto screen = *place;
    const bool isTop = place + 1 == _openedScreens.end();
    _openedScreens.erase(place);
    if (!isTop || _isEnding) { // What lies below goes, too.
        finish(*screen);
        return;
    }
    _leavingScreens.push_back(screen);
    changeTo({});
}

/// Whoever hears of the end of one may close the next.
void ScreenManager::finishLeaving() {
    while (!_leavingScreens.empty()) {
        const auto screen = _leavingScreens.front();
        _leavingScreens.erase(_leavingScreens.begin());
        finish(*screen);
    }
}

void ScreenManager::finish(IScreen& screen) {
    const auto closed = screen.takeCloseCallback();
    // The next screen comes, whatever happens there.
    platform::Guard::run([&] { screen.disposeScreen(); });
    platform::Guard::run(closed);
}

void ScreenManager::handleBackButton() {
    if (_openedScreens.empty() || !_openedScreens.back()->handleBackButton())
        return;
    logCall("handleBackButton", currentScreenName());
    close(_openedScreens.end() - 1);
}

void ScreenManager::handleDeinit() {
    _isEnding = true;
    _change.reset();
    if (_container)
        _container->hideScreenImmediate();
    if (_leavingScreens.empty() && !_openedScreens.empty()) { // Who opened what the player sees hears of its end.
        _leavingScreens.push_back(_openedScreens.back());
        _openedScreens.pop_back();
    }
    finishLeaving();
    while (!_openedScreens.empty()) {
        const auto screen = _openedScreens.back();
        _openedScreens.pop_back();
        platform::Guard::run([&] { screen->disposeScreen(); });
    }
    _isEnding = false;
}

} // namespace game::navigation
