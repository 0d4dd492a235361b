#include "game/screens/ScreensContainer.h"

#include "corelib/Logger.h"
#include "display/Tween.h"
#include "game/audio/MusicManager.h"
#include "game/core/Core.h"
#include "game/ui/background/Plate.h"

namespace game::screens {

using core::Core;

void ScreensContainer::createChildren() {
    SimpleGroup::createChildren();
    _background = add<ui::Background>();
    _background->fill();
    _shade = add<SimpleGroup>();
    _shade->fill();
    _shade->setAlpha(0);
    ui::addShade(*_shade);
    _screensContainer = add<SmartDisplayObjectContainer>();
    _screensContainer->fill();
    _header = add<ui::Header>();
    _header->setWidthType(toolkit::SizeType::FILL);
    _background->addEventListener(EVENT_READY, {this, &ScreensContainer::handlePartReady});
}

void ScreensContainer::showScreen(std::shared_ptr<navigation::IScreen> screen) {
    clearPendingScreen();
    if (!screen) {
        _background->prepareTransition(nullptr);
        _background->animateTransition();
        shadeBackground(false);
        _header->setHeaderData({});
        _currentScreen = nullptr;
        completeShow();
        return;
    }
    const auto next = std::dynamic_pointer_cast<BaseScreen>(screen);
    _header->setHeaderData(next->headerData());
    next->prepareForShow();
    _background->prepareTransition(next->bgTexture(), next->isBgCovering());
    if (!next->playlist().empty())
        audio::MusicManager::getInstance().playPlaylist(next->playlist());
    // Not before: giving up a background may make the rest ready.
    _pendingScreen = next;
    if (isPendingReady()) { // Without a waiting screen that would only flash up.
        showPendingScreen();
        return;
    }
    next->addEventListener(EVENT_READY, {this, &ScreensContainer::handlePartReady});
    _waiting.beginForFiles({this, &ScreensContainer::forceShow});
}

bool ScreensContainer::isPendingReady() const {
    return _pendingScreen && _pendingScreen->isReadyToShow() && _background->isReadyToShow();
}

void ScreensContainer::clearPendingScreen() {
    _waiting.end();
    if (const auto pending = std::exchange(_pendingScreen, nullptr))
        pending->removeEventListener(EVENT_READY, {this, &ScreensContainer::handlePartReady});
}

void ScreensContainer::handlePartReady() {
    if (isPendingReady())
        showPendingScreen();
}

void ScreensContainer::forceShow() {
    corelib::Logger::logWarning(this,
        "Showing screen that is not ready. Not ready children:\n" + _pendingScreen->getNotReadyChildrenForLogging());
    showPendingScreen();
}

void ScreensContainer::showPendingScreen() {
    const auto screen = _pendingScreen;
    clearPendingScreen();
    _currentScreen = screen;
    _screensContainer->addChild(screen);
    screen->updateSize();
    screen->show({this, &ScreensContainer::completeShow});
    _background->animateTransition();
    shadeBackground(screen->isShaded());
}

void ScreensContainer::shadeBackground(bool isShaded) {
    auto& clock = display::FrameClock::game();
    clock.removeTweens(_shade.get());
    if (_shade->alpha() != (isShaded ? 1 : 0))
        clock.tween(_shade.get(), ui::Background::FADE_TIME).fadeTo(isShaded ? 1 : 0);
}

void ScreensContainer::completeShow() {
    _changeLock.release();
    const auto screen = _currentScreen;
    if (!screen)
        return;
    _background->setVisible(!screen->isOpaque());
    screen->callOpenCallback();
}

void ScreensContainer::hideScreen(platform::Callback<void()> completeHandler) {
    clearPendingScreen();
    _screenHidden = std::move(completeHandler);
    if (!_currentScreen) {
        completeHide();
        return;
    }
    if (!_changeLock)
        _changeLock = Core::game().inputLocks().lock();
    _background->setVisible(true);
    _currentScreen->hide({this, &ScreensContainer::completeHide});
}

void ScreensContainer::completeHide() {
    if (const auto screen = std::exchange(_currentScreen, nullptr))
        screen->removeFromParent();
    std::exchange(_screenHidden, nullptr)();
}

void ScreensContainer::hideScreenImmediate() {
    clearPendingScreen();
    _changeLock.release();
    _screenHidden = nullptr;
    if (const auto screen = std::exchange(_currentScreen, nullptr)) {
        screen->removeFromParent();
        _header->setHeaderData({});
    }
}

} // namespace game::screens
