#include "game/core/Core.h"

#include "corelib/Logger.h"
#include "corelib/ServerTime.h"
#include "corelib/StageProvider.h"
#include "corelib/console/DebugCommand.h"
#include "display/FrameClock.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/core/GameManagersController.h"
#include "platform/Error.h"
#include "services/Configuration.h"
#include "services/InternetAccessTester.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/StartGameStatistic.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/utils/GpuContextUtils.h"
#include "toolkit/utils/TimeController.h"

namespace game::core {

using connection::ConnectionManager;
using corelib::Logger;
using corelib::StageProvider;
using services::Analytics;
using services::InternetAccessTester;

namespace {

/// The sessions of one process, one after another, and what the connection asks of them.
class Session : public platform::Object, public connection::IConnectionOwner {
public:
    Core::Parts parts;
    std::shared_ptr<UserState> userState;
    std::shared_ptr<ConnectionManager> connection;
    bool isRunning = false;   ///< From its start to its end.
    bool isGameShown = false; ///< Once for all.

    void start();
    void end(const std::string& reason);
    void restart();
    bool executeDebugCommand(const corelib::Console::Arguments& words);

    // --- For the connection ---
    connection::ServerAddress serverAddress() override;
    void setConnecting(bool isConnecting) override;
    bool isWaitingForServer() const override { return userState->isInCombat(); }
    void handleAnswerFailed() override;
    void showConnectionError(std::string_view textKey, bool needStartupInfo) override;
    void handleSessionContinued() override;
    void waitForInternet(platform::Callback<void()> restored) override;
    void stopWaitingForInternet() override;
    void login(platform::Callback<void()> succeeded) override { parts.steps.login(std::move(succeeded)); }
    void restartSession() override { restart(); }
    void reportError(std::string_view text) override;

protected:
    explicit Session(const Core::Parts& p) : parts(p) {}
    void initInstance() override;
    void destroy() override;

private:
    platform::Callback<void()> step(void (Session::*method)());
    void initDictionaries();
    void continueInit();
    void handleViewsMade();
    void authorize();
    void startManagers();
    void checkForStartGame();
    void startGame();
    void showGame();

    void carryOutRestart();
    void beginAgain();
    void handleInternetRestored();
    void handleInternetLost();

    int _number = 0; ///< Of the session: late answers to an earlier one find nobody.
    bool _isRestarting = false;
    platform::Timer _restartTimer;
    connection::GrowingPause _restartPause; ///< The server may refuse each new session as well.
    InputLock _startLock;
    InputLock _connectionLock;
    platform::Callback<void()> _internetRestored;
    platform::Timer _untestedTimer;
};

std::shared_ptr<Session>& session() {
    static std::shared_ptr<Session> instance;
    return instance;
}

Session& current() {
    if (!session())
        throw platform::Error("The game has not been started");
    return *session();
}

void Session::initInstance() {
    userState = platform::create<UserState>();
    connection = platform::create<ConnectionManager>(*this, parts.connector);
}

void Session::destroy() {
    stopWaitingForInternet();
    connection->dispose();
    userState->dispose();
}

// --- The start, each step when the one before is done ---

platform::Callback<void()> Session::step(void (Session::*method)()) {
    return whileAlive([this, method, number = _number] {
        if (isRunning && number == _number)
            (this->*method)();
    });
}

void Session::start() {
    userState->setInitializing(true);
    if (toolkit::GpuContextUtils::contextIsLost({this, &Session::start}))
        return;
    ++_number;
    isRunning = true;
    Logger::logInfo(this, "init()");
    services::StartGameStatistic::send("init main", "started");
    _startLock = parts.game.inputLocks().lock(true, true);
    connection->initConnection(step(&Session::initDictionaries));
}

void Session::initDictionaries() {
    services::StartGameStatistic::send("init main", "server connected");
    parts.steps.loadDictionary(step(&Session::continueInit));
}

void Session::continueInit() {
    services::StartGameStatistic::send("init main", "dictionaries parsed");
    const int hours = parts.steps.serverTimeZone();
    Logger::logInfo(this, "set server time zone: " + std::to_string(hours));
    corelib::ServerTime::setTimeZone(hours);
    Logger::logInfo(this, std::string(88, '-'));
    parts.steps.startMedia();
    authorize();
    if (parts.game.inited())
        handleViewsMade();
    else
        parts.game.init({this, &Session::handleViewsMade}); // Several frames long: the login does not wait for it.
}

void Session::handleViewsMade() {
    if (isRunning && parts.steps.askWhoPlays()) {
        showGame();
        parts.windows.hideFatalError();
        _startLock.release();
    } else {
        checkForStartGame();
    }
}

void Session::authorize() {
    Logger::logInfo(this, "authorization()");
    parts.steps.authorize(step(&Session::startManagers));
}

void Session::startManagers() {
    services::StartGameStatistic::send("init main", "logged");
    parts.steps.startManagers(step(&Session::checkForStartGame));
}

void Session::checkForStartGame() {
    if (isRunning && userState->isInitializing() && parts.game.inited() &&
        GameManagersController::getInstance().allManagersInited())
        startGame();
}

void Session::startGame() {
    parts.game.start();
    if (parts.game.isReadyToShow())
        showGame();
    else
        parts.game.whenReadyToShow(step(&Session::showGame));
    userState->setInitializing(false);
    _restartPause.reset();
    parts.windows.hideFatalError();
    _startLock.release();
}

void Session::showGame() {
    Logger::logInfo(this, std::string("showGame(), _gameShown:") + (isGameShown ? "true" : "false"));
    if (std::exchange(isGameShown, true))
        return;
    parts.gameShown();
    Analytics::timeFrom(Analytics::TIMING_CATEGORY_INIT, Analytics::TIMING_ID_MAIN, Analytics::TIMING_CATEGORY_LOAD,
        Analytics::TIMING_ID_MAIN);
    Analytics::time(Analytics::TIMING_CATEGORY_READY, Analytics::TIMING_ID_MAIN, platform::Loop::current().now());
    services::StartGameStatistic::send("init main", "game shown");
    parts.platformLoader.clearDisplayList();
}

// --- Its end, and the next one ---

void Session::end(const std::string& reason) {
    Logger::logInfo(this, "deinit by: " + reason + ", inited: " + (isRunning ? "true" : "false"));
    isRunning = false;
    ++_number;
    display::FrameClock::game().purge();
    toolkit::TimeController::stopAndClear();
    connection->closeConnection();
    parts.steps.endSession();
    toolkit::PopupOrganizer::closeAll(); // Not before: where one goes, the next in the queue would open.
    _startLock.release();
    parts.game.inputLocks().releaseAll(); // Those who held them wait for answers that never come.
}

void Session::restart() {
    if (std::exchange(_isRestarting, true))
        return;
    // Asked for in the middle of a server's frame or an event; carried out when nobody stands on the old session.
    platform::Loop::current().post([weak = weak_from_this()] {
        const auto alive = std::static_pointer_cast<Session>(weak.lock());
        if (alive && !alive->isDisposed())
            alive->carryOutRestart();
    });
}

void Session::carryOutRestart() {
    Logger::logInfo(this, "reinit");
    Analytics::event("core", "reinit", {{"isActive", StageProvider::isActive()}});
    end("reinit");
    Core::showFatalError(parts.platformLoader.localeText("reinit"), false);
    _restartTimer.start(_restartPause.nextMilliseconds(), {this, &Session::beginAgain});
}

void Session::beginAgain() {
    if (!StageProvider::isActive()) {
        StageProvider::addCallbackForActivate({this, &Session::beginAgain});
        return;
    }
    StageProvider::removeCallbackForActivate({this, &Session::beginAgain});
    if (toolkit::GpuContextUtils::contextIsLost({this, &Session::beginAgain}))
        return;
    _isRestarting = false;
    start();
}

bool Session::executeDebugCommand(const corelib::Console::Arguments& words) {
    const std::string what = words.empty() ? "" : words[0];
    if (what == "disconnect")
        connection->closeConnection();
    else if (what == "reinit")
        restart();
    else if (what == "deinit")
        end("DEBUG");
    else if (what == "init")
        start();
    else
        return false;
    return true;
}

// --- The connection's wishes ---

connection::ServerAddress Session::serverAddress() {
    const auto& configuration = services::Configuration::getInstance();
    return {configuration.serverHost(), int(configuration.serverPort())};
}

void Session::setConnecting(bool isConnecting) {
    if (!isConnecting)
        _connectionLock.release();
    else if (!_connectionLock)
        _connectionLock = parts.game.inputLocks().lock(true, true);
}

void Session::handleAnswerFailed() {
    if (userState->isInitializing())
        restart(); // The next step of the start would wait for ever.
    else
        parts.game.inputLocks().releaseAll(); // Whoever held one for this answer may never let go of it.
}

void Session::showConnectionError(std::string_view textKey, bool needStartupInfo) {
    Analytics::event(Analytics::EVENT_CATEGORY_ERROR, textKey);
    Core::showFatalError(parts.platformLoader.localeText(textKey), needStartupInfo);
}

void Session::handleSessionContinued() {
    Analytics::event("core", "session continued");
    if (!userState->isInitializing()) // The start's own message stays until it is done.
        parts.windows.hideFatalError();
}

void Session::waitForInternet(platform::Callback<void()> restored) {
    _internetRestored = std::move(restored);
    auto& tester = InternetAccessTester::getInstance();
    tester.addEventListener(
        InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &Session::handleInternetRestored});
    tester.addEventListener(InternetAccessTester::EVENT_INTERNET_ACCESS_LOST, {this, &Session::handleInternetLost});
    if (tester.isLost())
        handleInternetLost(); // Somebody else's download noticed it first.
    tester.testInternetAccess();
}

void Session::stopWaitingForInternet() {
    _internetRestored = nullptr;
    _untestedTimer.stop();
    auto& tester = InternetAccessTester::getInstance();
    tester.removeEventListener(
        InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &Session::handleInternetRestored});
    tester.removeEventListener(InternetAccessTester::EVENT_INTERNET_ACCESS_LOST, {this, &Session::handleInternetLost});
}

void Session::handleInternetRestored() {
    const auto restored = _internetRestored;
    stopWaitingForInternet();
    restored();
}

void Session::handleInternetLost() {
    showConnectionError("no_internet", false);
    // The files' host says so, which may have trouble of its own while the game's server is well.
    constexpr int LONGEST_BELIEF = 15'000;
    _untestedTimer.start(LONGEST_BELIEF, {this, &Session::handleInternetRestored});
}

void Session::reportError(std::string_view text) {
    GameErrorsProcessor::getInstance().processErrorMessage(this, std::string(text));
}

} // namespace

void Core::init(const Parts& parts) {
    if (session())
        return;
    Logger::logInfo(corelib::LogSource::ofClass<Core>(), "init");
    session() = platform::create<Session>(parts);
    corelib::DebugCommand::registerCallback("core", {session().get(), &Session::executeDebugCommand});
    session()->start();
}

void Core::destroy() {
    if (!session())
        return;
    session()->end("exit");
    std::exchange(session(), nullptr)->dispose();
}

bool Core::exists() {
    return session() != nullptr;
}
IGame& Core::game() {
    return current().parts.game;
}
IGameWindows& Core::windows() {
    return current().parts.windows;
}
launcher::IPlatformLoader& Core::platformLoader() {
    return current().parts.platformLoader;
}
launcher::IPlatformDataProvider* Core::platformDataProvider() {
    return current().parts.platformDataProvider.get();
}
ConnectionManager& Core::connection() {
    return *current().connection;
}
UserState& Core::userState() {
    return *current().userState;
}
ISessionSteps& Core::steps() {
    return current().parts.steps;
}

bool Core::isGameShown() {
    return session() && session()->isGameShown;
}

void Core::deinit(const std::string& reason) {
    current().end(reason);
}

void Core::reinit() {
    current().restart();
}

void Core::showFatalError(const std::string& text, bool needStartupInfo) {
    if (current().isGameShown)
        current().parts.windows.showFatalError(text);
    else
        current().parts.platformLoader.showError(text, needStartupInfo);
}

} // namespace game::core
