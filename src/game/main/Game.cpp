#include "game/main/Game.h"

#include "corelib/Logger.h"
#include "display/Stage.h"
#include "game/assets/GameTexturesManager.h"
#include "game/fonts/BitmapFonts.h"
#include "game/managers/ScreenManager.h"
#include "game/screens/ScreenNames.h"
#include "platform/Error.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

namespace game::main {

using corelib::Logger;
using managers::ScreenManager;
using toolkit::StageSizeProcessor;

namespace {

std::string word(bool value) {
    return value ? "true" : "false";
}

} // namespace

void Game::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    Logger::logInfo(this, "Create Game");
    setTouchable(false);
    _inputLocks =
        std::make_unique<core::InputLocks>([this](core::InputLocks::State state) { handleLocksChanged(state); });
}

void Game::destroy() {
    StageSizeProcessor::unregisterListener(this);
    SmartDisplayObjectContainer::destroy();
}

// --- The layers, once ---

void Game::init(platform::Callback<void()> completeHandler) {
    Logger::logInfo(this, "init(), _inited:" + word(_isInited));
    if (_isInited) {
        completeHandler();
        return;
    }
    _initComplete = std::move(completeHandler);
    Logger::logInfo(this, "init bitmap fonts");
    fonts::BitmapFonts::init({this, &Game::createViews});
}

void Game::createViews() {
    Logger::logInfo(this, "create views");
    _screensContainer = add<screens::ScreensContainer>();
    const auto popupLayer = add<SmartDisplayObjectContainer>();
    toolkit::PopupOrganizer::init(popupLayer);
    const auto tooltipLayer = add<SmartDisplayObjectContainer>();
    tooltipLayer->setTouchable(false);
    toolkit::TooltipOrganizer::init(tooltipLayer);
    _waitingScreen = add<ui::WaitingScreen>();
    _waitingScreen->setAnimation(ui::createTurningPicture("throbber"));
    ScreenManager::getInstance().setScreensContainer(_screensContainer.get());
    ScreenManager::getInstance().setScreenFactory(&_screensFactory);

    StageSizeProcessor::registerListener(this);
    handleStageResize(StageSizeProcessor::width(), StageSizeProcessor::height());
    handleLocksChanged(_inputLocks->state());
    preload();

    Logger::logInfo(this, "complete init");
    _isInited = true;
    std::exchange(_initComplete, nullptr)();
}

/// What is needed at once when the player touches something.
void Game::preload() {
    for (const char* key : {"tooltip_description_bg", "tooltip.bg"})
        assets::GameTexturesManager::getInstance().getTextureByDicKey(key, {.isSaved = true});
}

void Game::handleStageResize(int width, int height) {
    setSize(width, height);
    _screensContainer->setSize(width, height);
}

void Game::handleLocksChanged(core::InputLocks::State state) {
    setTouchable(state.isTouchable);
    if (!_waitingScreen)
        return;
    if (state.isWaitingShown)
        _waitingScreen->show();
    else
        _waitingScreen->hide();
}

// --- A session ---

void Game::start() {
    if (!_isInited)
        throw platform::Error("Call Game.init() before Game.start()");
    ScreenManager::getInstance().openScreenByName(screens::ScreenNames::MAIN);
}

void Game::whenReadyToShow(platform::Callback<void()> handler) {
    addEventListener(EVENT_READY, {this, [this, handler] {
                                       removeEventListeners(EVENT_READY);
                                       handler();
                                   }});
}

} // namespace game::main
