#include "game/main/Main.h"

#include "corelib/HardwareInfo.h"
#include "corelib/Logger.h"
#include "corelib/ObjectUtil.h"
#include "corelib/StageProvider.h"
#include "corelib/console/DebugCommand.h"
#include "display/Display.h"
#include "display/SoftKeyboardShift.h"
#include "game/assets/GameTexturesManager.h"
#include "game/audio/AudioController.h"
#include "game/audio/MusicManager.h"
#include "game/audio/SoundsManager.h"
#include "game/combat/CombatResources.h"
#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatManager.h"
#include "game/combat/model/PVPManager.h"
#include "game/combat/model/PveManager.h"
#include "game/core/Core.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/dictionary/Texts.h"
#include "game/fonts/BitmapFonts.h"
#include "game/main/Game.h"
#include "game/main/GameWindows.h"
#include "game/main/MissingFiles.h"
#include "game/managers/MobileBillingManager.h"
#include "game/managers/NewsManager.h"
#include "game/managers/RateGameManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/SessionSteps.h"
#include "game/managers/SpellsManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/report/DebugButton.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/windows/InfoWindow.h"
#include "platform/Application.h"
#include "platform/device/Device.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/IAmplitudeController.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/debug/LayoutDebugger.h"
#include "toolkit/debug/OverdrawTester.h"
#include "toolkit/debug/TouchDebugger.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <algorithm>
#include <deque>

namespace game::main {

using core::Core;
using corelib::Logger;
using corelib::StageProvider;
using display::Display;
using navigation::ScreenManager;
using platform::Window;

namespace {

/// Lets the window run slowly while nobody looks, and brings it back to speed step by step, so that the system has time
/// to give us the processor again before the game moves.
class FrameRate : public platform::Object {
public:
    /// Slower where the processor does the GPU's work.
    void setUp() {
        if (!StageProvider::isActive()) {
            handleDeactivate();
            return;
        }
        std::string driver = _display->driverInfo();
        std::ranges::transform(driver, driver.begin(), [](unsigned char c) { return std::tolower(c); });
        _display->window().setFrameRate(driver.find("software") == std::string::npos ? FULL : FULL / 2);
    }

protected:
    explicit FrameRate(std::shared_ptr<Display> display) : _display(std::move(display)) {}
    void initInstance() override {
        StageProvider::addCallbackForActivate({this, &FrameRate::handleActivate});
        StageProvider::addCallbackForDeactivate({this, &FrameRate::handleDeactivate});
    }

private:
    static constexpr double FULL = 60;
    static constexpr double IDLE = 4;
    static constexpr double STEP = 2;

    void handleDeactivate() {
        _display->window().removeEventListener(Window::FRAME, {this, &FrameRate::raise});
        _display->window().setFrameRate(IDLE);
        _display->stop(true);
    }
    void handleActivate() {
        _display->window().setFrameRate(IDLE);
        _display->window().addEventListener(Window::FRAME, {this, &FrameRate::raise});
    }
    void raise() {
        auto& window = _display->window();
        window.setFrameRate(std::min(window.frameRate() + STEP, FULL));
        if (window.frameRate() < FULL)
            return;
        window.removeEventListener(Window::FRAME, {this, &FrameRate::raise});
        _display->start();
    }

    std::shared_ptr<Display> _display;
};

/// A session with all that stands above the managers' library.
class WholeSession : public managers::SessionSteps {
public:
    void startMedia() override {
        audio::SoundsManager::getInstance().init();
        audio::MusicManager::getInstance().init();
        fetchMissingFiles();
    }
    void endSession() override {
        SessionSteps::endSession();
        combat::Combat::destroyCurrent();
    }

protected:
    std::vector<GameManager*> managers() const override {
        auto all = SessionSteps::managers();
        const auto addBehind = [&all](GameManager& known, std::initializer_list<GameManager*> added) {
            all.insert(std::ranges::find(all, &known) + 1, added);
        };
        addBehind(managers::RatingManager::getInstance(),
            {&combat::CombatManager::getInstance(), &combat::CombatResources::getInstance(),
                &combat::PVPManager::getInstance()});
        addBehind(managers::SpellsManager::getInstance(), {&combat::CheaterManager::getInstance()});
        addBehind(managers::NewsManager::getInstance(), {&combat::PveManager::getInstance()});
        return all;
    }
};

/// Each when the one before is there.
void openOneByOne(std::deque<std::string> screens) {
    if (screens.empty())
        return;
    const std::string name = std::move(screens.front());
    screens.pop_front();
    const auto params = std::make_shared<navigation::BaseScreenParams>();
    params->openCallback = [left = std::make_shared<std::deque<std::string>>(std::move(screens))] {
        openOneByOne(std::exchange(*left, {})); // Not again when the player comes back to this one.
    };
    ScreenManager::getInstance().openScreenByName(name, params);
}

class Main : public platform::Object, public launcher::IMain {
public:
    void init(launcher::IPlatformLoader& loader, std::shared_ptr<launcher::IPlatformDataProvider>) override;

protected:
    explicit Main(bool isOnPlatform) : _isOnPlatform(isOnPlatform) {}
    void destroy() override;

private:
    void prepare();
    void registerDebugTargets();
    void handleGameShown();
    void handleKey(platform::KeyEvent& event);
    void handleScreenChanged();

    bool _isOnPlatform;
    bool _hasFought = false; ///< Since he was at home.
    std::shared_ptr<Display> _display;
    std::shared_ptr<Game> _game;
    GameWindows _windows;
    WholeSession _steps;
    std::shared_ptr<FrameRate> _frameRate;
    std::shared_ptr<display::SoftKeyboardShift> _softKeyboard;
};

void Main::init(launcher::IPlatformLoader& loader, std::shared_ptr<launcher::IPlatformDataProvider> dataProvider) {
    Logger::logInfo(this, "Main App INIT");
    _display = std::static_pointer_cast<Display>(Display::current()->shared_from_this());
    toolkit::StageSizeProcessor::init(Game::APP_WIDTH, Game::APP_HEIGHT);
    _display->start();
    _game = _display->createRoot<Game>();
    prepare();
    Core::init({.game = *_game,
        .windows = _windows,
        .steps = _steps,
        .platformLoader = loader,
        .platformDataProvider = _isOnPlatform ? std::move(dataProvider) : nullptr,
        .connector =
            [](platform::TcpHandlers handlers) {
                return platform::create<platform::TcpConnection>(std::move(handlers));
            },
        .gameShown = {this, &Main::handleGameShown}});
    registerDebugTargets();
}

void Main::destroy() {
    Core::destroy();
    _frameRate.reset();
}

void Main::prepare() {
    core::GameErrorsProcessor::getInstance(); // Reports go through the game's from here on.
    fonts::registerMainEmbeds();
    assets::GameTexturesManager::getInstance();
    fonts::BitmapFonts::init({}); // They come while the server answers.
    toolkit::SmartTextField::defaultTextFormat = ui::BitmapTextFormats::MEDIUM_30_WHITE;
    toolkit::ButtonComponent::maxDragDist = 30;
    audio::AudioController::init();
    toolkit::ButtonComponent::playSoundCallback = [](const std::string& key) {
        audio::SoundsManager::getInstance().playSoundEffect(key);
    };
    toolkit::ButtonComponent::defaultSoundKeyWhenDown = "interface_button";
    toolkit::ButtonComponent::defaultSoundKeyWhenDisabled = "interface_lockedbutton";
    static const auto billing = platform::create<managers::MobileBillingManager>();
    managers::BillingManager::setInstance(billing);
    managers::RateGameManager::getInstance().setEnabled(true);
    _softKeyboard = platform::create<display::SoftKeyboardShift>(_display);
    _frameRate = platform::create<FrameRate>(_display);
    _display->stage().addEventListener(platform::KeyEvent::DOWN, {this, &Main::handleKey});
    ScreenManager::getInstance().addEventListener(ScreenManager::SCREEN_CHANGED, {this, &Main::handleScreenChanged});
}

void Main::registerDebugTargets() {
    using corelib::DebugCommand;
    ui::DebugButton::registerCommands();
    DebugCommand::registerCallback("game", whileAlive([this](const corelib::Console::Arguments& words) {
        const std::string what = words.empty() ? "" : words[0];
        if (what == "updatesize")
            _game->updateSize();
        else if (what == "notready")
            Logger::logInfo(this, "not ready children:\n" + _game->getNotReadyChildrenForLogging());
        else if (what == "recreateContext")
            _display->loseContext();
        else if (what == "screens")
            openOneByOne({ScreenNames::RATING, ScreenNames::MEDALS, ScreenNames::NEWS});
        else
            return false;
        return true;
    }));
    DebugCommand::registerBooleanCallback("fps", {this, [this](bool isOn) { _display->setStatisticsShown(isOn); }});
    DebugCommand::registerBooleanCallback("wireframe", {this, [this](bool isOn) { _display->setWireFrame(isOn); }});
    DebugCommand::registerBooleanCallback("lr", {this, &toolkit::SmartDisplayObjectContainer::setAllowRenderLayers});
    toolkit::LayoutDebugger::init();
    toolkit::TouchDebugger::init();
    toolkit::OverdrawTester::init();
}

void Main::handleGameShown() {
    _frameRate->setUp();
    auto& hardware = corelib::HardwareInfo::getHardwareInfo();
    hardware.set("driverInfo", _display->driverInfo());
    hardware.set("profile", _display->profile());
    if (const auto& analytics = services::Analytics::getControllerForAmplitude()) {
        corelib::Properties properties;
        corelib::ObjectUtil::objectToOneDimensionObject(hardware, properties, "hardware");
        analytics->setUserProperties(properties);
    }
}

/// Nowhere else to go back to: leave? Open windows take the key before us.
void Main::handleKey(platform::KeyEvent& event) {
    if (event.code != platform::Key::BACK || toolkit::PopupOrganizer::hasOpenObjects() ||
        ScreenManager::getInstance().currentScreenName() != ScreenNames::MAIN)
        return;
    const auto question = platform::create<ui::InfoWindow>();
    question->setTitle(getText("mobile_exit.question"));
    question->addButton(getText("mobile_exit.exit"), {this, [] { platform::Application::getInstance().exit(); }});
    question->addButton(getText("mobile_exit.cancel"));
    question->open();
}

void Main::handleScreenChanged() {
    const std::string screen = ScreenManager::getInstance().currentScreenName();
    if (screen.empty() && !Core::userState().isInitializing()) // Whatever has closed the last one: home is there.
        ScreenManager::getInstance().openScreenByName(ScreenNames::MAIN);
    // What a duel took is free at home, but the C library keeps it.
    constexpr double UNTIL_IT_STANDS = 2;
    _hasFought |= screen == ScreenNames::COMBAT;
    if (screen == ScreenNames::MAIN && std::exchange(_hasFought, false))
        display::FrameClock::application().delayCall(
            platform::Callback<void()>(&platform::Device::giveBackFreeMemory), UNTIL_IT_STANDS);
}

} // namespace

std::shared_ptr<launcher::IMain> createMain() {
    return platform::create<Main>(true);
}

std::shared_ptr<launcher::IMain> createDeveloperMain() {
    return platform::create<Main>(false);
}

} // namespace game::main
