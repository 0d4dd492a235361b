#include "game/main/Game.h"

#include "corelib/Logger.h"
#include "display/Display.h"
#include "display/FrameClock.h"
#include "display/Stage.h"
#include "game/animation/ProjectilesController.h"
#include "game/assets/GameTexturesManager.h"
#include "game/audio/SoundsManager.h"
#include "game/combat/model/CombatManager.h"
#include "game/fonts/BitmapFonts.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "platform/Error.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

namespace game::main {

using corelib::Logger;
using navigation::ScreenManager;
using toolkit::StageSizeProcessor;

namespace {

// Heard all the time, first of all in duels.
const std::vector<std::string> COMMON_SOUNDS{"push_button", "interface_button", "interface_lockedbutton",
    "battle_starthong", "battle_move_enemy", "battle_move_player", "battle_skhlop1", "battle_skhlop2", "battle_skhlop3",
    "battle_skhlop4", "battle_skhlop5", "battle_skhlop6", "battle_skhlop7", "battle_skhlop_series", "countdown",
    "flight", "increase_health_enemy_from_field", "increase_health_player_from_field", "increase_mana_enemy_from_field",
    "increase_mana_player_from_field", "match5", "battle_spell_readyspell", "battle_touch_stone", "battle_move_stones",
    "battle_no_shlop", "battle_release_stone", "victory", "lose", "items.open_chest", "banner_sale",
    "battle_shieldrepair", "battle_shieldbroken", "projectile_fly_1", "projectile_fly_2", "projectile_fly_3",
    "projectile_hit_1", "projectile_hit_2", "projectile_hit_3", "coin_flip", "pve_combat_available",
    "pve_combat_completed"};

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
    auto& screens = ScreenManager::getInstance(); // It outlives us, and may open a screen before the next program can.
    screens.setScreensContainer(nullptr);
    screens.setScreenFactory(nullptr);
    if (_bugReportButton)
        _bugReportButton->removeFromParent(true);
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
    // Ahead of what only a duel needs, and as soon as the atlases are known.
    display::FrameClock::application().delayCall({this, &Game::preload});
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
    animation::ProjectilesController::init();
    ScreenManager::getInstance().setScreensContainer(_screensContainer.get());
    ScreenManager::getInstance().setScreenFactory(&_screensFactory);

    StageSizeProcessor::registerListener(this);
    handleStageResize(StageSizeProcessor::width(), StageSizeProcessor::height());
    handleLocksChanged(_inputLocks->state());

    Logger::logInfo(this, "complete init");
    _isInited = true;
    std::exchange(_initComplete, nullptr)();
}

/// What the first screen waits for, and what is needed at once when the player touches something. All other screens
/// lead back to the first: its background stays.
void Game::preload() {
    auto& textures = assets::GameTexturesManager::getInstance();
    textures.getTextureByDicKey("world.bg", {.isSaved = true, .isUrgent = true, .hasMipMaps = false});
    for (const char* key : {"tooltip_description_bg", "tooltip.bg"})
        textures.getTextureByDicKey(key, {.isSaved = true, .isUrgent = true});
    audio::SoundsManager::getInstance().preloadSoundEffects(COMMON_SOUNDS);
}

void Game::handleStageResize(int width, int height) {
    setSize(width, height);
    _screensContainer->setSize(width, height);
}

void Game::handleLocksChanged(core::InputLocks::State state) {
    setTouchable(state.isTouchable);
    auto* display = display::Display::current(); // None while it goes, with all that it shows.
    if (display && !state.isTouchable)           // A finger on a button means what was there when it came down.
        display->touches().cancel();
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
    animation::ProjectilesController::clear();
    ScreenManager::getInstance().openScreenByName(navigation::ScreenNames::MAIN);
    if (!_bugReportButton)
        _bugReportButton = display::Display::current()->overlay().add<ui::BugReportButton>();
    combat::CombatManager::getInstance().handleStartGame();
}

void Game::whenReadyToShow(platform::Callback<void()> handler) {
    _readyHandler = std::move(handler);
    addEventListener(EVENT_READY, {this, &Game::handleReady});
}

void Game::handleReady() {
    removeEventListener(EVENT_READY, {this, &Game::handleReady});
    std::exchange(_readyHandler, nullptr)();
}

} // namespace game::main
