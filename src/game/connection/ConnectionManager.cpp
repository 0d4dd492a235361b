#include "game/connection/ConnectionManager.h"

#include "corelib/GameCookie.h"
#include "corelib/Logger.h"
#include "corelib/ServerTime.h"
#include "corelib/StageProvider.h"
#include "corelib/console/Console.h"
#include "platform/Guard.h"
#include "proto/Names.h"
#include "proto/main.pb.h"

#include <algorithm>

namespace game::connection {

using corelib::GameCookie;
using corelib::Logger;

namespace {

constexpr const char* ONE_BY_ONE_UNTIL = "asksOneByOneUntil"; ///< Milliseconds since 1970.
constexpr int64_t A_WEEK = 604'800'000;

int64_t wallMilliseconds() {
    return platform::Loop::current().clock().wallMilliseconds();
}

/// The server has shown that it does not bear anything else. Perhaps it does one day.
bool mustAskOneByOne() {
    return double(wallMilliseconds()) < GameCookie::getNumber(ONE_BY_ONE_UNTIL);
}

double millisecondsOf(const ServerFrame& frame) {
    return double(frame.timestamp) / 1000;
}

} // namespace

void ConnectionManager::initInstance() {
    corelib::Console::setTagColor(std::string(ConnectionConsts::TAG_REQUEST), 0x00FFA9);
    corelib::Console::setTagColor(std::string(ConnectionConsts::TAG_RESPONSE), 0x00C7FF);
    corelib::Console::setTagColor(std::string(ConnectionConsts::TAG_EVENT), 0xADFF00);
    _socketManager = platform::create<SocketManager>(_connector);
    _socketManager->setHandlers({.connected = {this, &ConnectionManager::handleSocketConnected},
        .received = {this, &ConnectionManager::processServerMessage},
        .failed = {this, &ConnectionManager::handleConnectionLost}});
    _frames.setHandler({this, &ConnectionManager::processFrame});
    corelib::StageProvider::addCallbackForActivate({this, &ConnectionManager::handleReturn});
}

void ConnectionManager::destroy() {
    closeConnection();
    _socketManager->dispose();
}

void ConnectionManager::initConnection(platform::Callback<void()> completeHandler) {
    Logger::logInfo(this, "initConnection");
    _socketConnectedHandler = std::move(completeHandler);
    connect();
}

void ConnectionManager::connect() {
    _owner.setConnecting(true);
    _socketManager->connect(_owner.serverAddress());
}

void ConnectionManager::closeConnection() {
    Logger::logInfo(this, "closeConnection");
    _sessionId.clear();
    _isLoggedIn = false;
    _reconnectPause.reset();
    _commands.destroyCommands();
    _frames.clear();
    _socketConnectedHandler = nullptr;
    _pingTimer.stop();
    _reconnectTimer.stop();
    _owner.stopWaitingForInternet();
    _socketManager->disconnect();
    _owner.setConnecting(false);
}

void ConnectionManager::setSessionId(std::string sessionId) {
    _sessionId = std::move(sessionId);
    _isLoggedIn = !_sessionId.empty();
}

void ConnectionManager::handleSocketConnected() {
    _owner.setConnecting(false);
    if (const auto handler = std::exchange(_socketConnectedHandler, nullptr))
        handler();
    else
        continueSession();
}

// --- Commands ---

void ConnectionManager::pushCommand(std::shared_ptr<ClientCommand> command, bool isUrgent) {
    Logger::logInfo(this, "push command: " + command->uniqName() +
                              ", number: " + std::to_string(command->commandNumber()) +
                              ", priority: " + (isUrgent ? "true" : "false"));
    if (_frames.fulfil(*command))
        return; // It was asked ahead.
    command->isUrgent = isUrgent;
    command->kind = _isRefreshing ? CommandKind::REFRESHING : CommandKind::WISH;
    _commands.pushCommand(std::move(command));
    if (!_isRefreshing && (isUrgent || !_commands.isAnswerAwaited()))
        sendNext();
}

void ConnectionManager::askAhead(const std::shared_ptr<ClientCommand>& command) {
    if (!canSend() || mustAskOneByOne())
        return;
    _frames.addAskedAhead(command);
    sendCommand(command);
}

void ConnectionManager::sendAuthCommand(std::shared_ptr<ClientCommand> command) {
    Logger::logInfo(
        this, "send auth command: " + command->uniqName() + ", number: " + std::to_string(command->commandNumber()));
    command->kind = CommandKind::LOGIN;
    if (_socketManager->isConnected())
        sendCommand(std::move(command));
}

bool ConnectionManager::askOneByOne() {
    if (mustAskOneByOne())
        return false;
    Logger::logWarning(this, "the server takes one question at a time");
    GameCookie::setValue(ONE_BY_ONE_UNTIL, double(wallMilliseconds() + A_WEEK));
    return true;
}

/// And what stands behind it, unless somebody waits for an answer.
void ConnectionManager::sendNext() {
    while (canSend() && _commands.hasNext()) {
        sendCommand(_commands.getNextCommand());
        if (_commands.isAnswerAwaited())
            return;
    }
}

void ConnectionManager::refresh(const std::function<void()>& ask) {
    _isRefreshing = true;
    platform::Guard::run(ask);
    _isRefreshing = false;
    sendAll();
}

void ConnectionManager::sendAll() {
    if (!_commands.isAnswerAwaited())
        sendNext();
    while (canSend() && _commands.hasNext() && !mustAskOneByOne())
        sendCommand(_commands.getNextCommand());
}

void ConnectionManager::sendCommand(std::shared_ptr<ClientCommand> command) {
    Logger::logInfo(ConnectionConsts::TAG_REQUEST,
        command->uniqName() + "\ncommand: " + std::to_string(command->commandNumber()) +
            ", session: " + (_sessionId.empty() ? "null" : "***") + "\nmessage: " + command->logText() + "\n");
    command->sentAt = platform::Loop::current().now();
    _commands.addSent(command);
    _socketManager->sendCommand(*command, _sessionId);
    schedulePing();
}

void ConnectionManager::schedulePing() {
    if (_socketManager->isFrameExpected())
        return; // One is on its way.
    // However much the server tells meanwhile.
    int64_t dueAt = _socketManager->lastSentAt() + ConnectionConsts::PING_REPEAT_DELAY;
    if (_commands.isAnswerAwaited() || _owner.isWaitingForServer())
        dueAt = std::min(dueAt, _socketManager->lastReceivedAt() + ConnectionConsts::PING_DELAY_WHILE_WAITING);
    const int64_t now = platform::Loop::current().now();
    _pingTimer.start(int(std::max<int64_t>(0, dueAt - now)), {this, &ConnectionManager::ping});
}

void ConnectionManager::ping() {
    if (!_socketManager->isConnected())
        return;
    if (!_isLoggedIn) { // The server takes no keep-alive yet, and a login may take its time.
        if (_commands.isAnswerAwaited())
            _socketManager->expectFrame(ConnectionConsts::PING_REPEAT_DELAY);
        return;
    }
    _socketManager->expectFrame(ConnectionConsts::PING_PATIENCE);
    auto command = std::make_shared<ClientCommand>(proto::main::ModId::MODULE_ID, proto::main::CommandIds::PING);
    command->kind = CommandKind::KEEP_ALIVE;
    command->isOptional = true; // Any frame shows that the line is sound.
    sendCommand(std::move(command));
}

/// While a phone sleeps its line may die without a word: who is back must not stand before it for long.
void ConnectionManager::handleReturn() {
    const int64_t silence = platform::Loop::current().now() - _socketManager->lastReceivedAt();
    if (!canSend() || silence < ConnectionConsts::PING_DELAY_WHILE_WAITING)
        return;
    _pingTimer.stop(); // It is long due, and would wait anew.
    ping();
    _socketManager->expectFrame(ConnectionConsts::PING_PATIENCE_ON_RETURN);
}

// --- What the server sends ---

void ConnectionManager::processServerMessage(const ServerFrame& frame) {
    if (_frames.isOvertakenBy(frame)) {
        askOneByOne();
        stopAskingAhead(); // What waits there may wait for this one.
    }
    _frames.pushFrame(frame);
    if (_socketManager->isConnected())
        schedulePing();
}

void ConnectionManager::processFrame(const ServerFrame& frame) {
    const corelib::ServerTime::News news(millisecondsOf(frame));
    if (frame.isEvent())
        processEvent(frame);
    else
        processAnswer(frame);
}

void ConnectionManager::processEvent(const ServerFrame& frame) {
    if (frame.content.size() < 2)
        return;
    const int eventId = uint8_t(frame.content[0]);
    const int moduleId = uint8_t(frame.content[1]);
    if (proto::Names::hasEvents(moduleId))
        eventsOf(moduleId).processAndDeliverEvent(eventId, std::string_view(frame.content).substr(2));
    else
        Logger::logWarning(
            ConnectionConsts::TAG_EVENT, "Not registered proto manager for: (moduleId: " + std::to_string(moduleId) +
                                             ", eventId: " + std::to_string(eventId) + ")");
}

void ConnectionManager::processAnswer(const ServerFrame& frame) {
    const auto command = _commands.takeSent(frame.commandNumber);
    if (!command) {
        // It was asked on a line that broke, and has been asked anew since.
        Logger::logWarning(this, "Nobody waits for the answer to command: " + std::to_string(frame.commandNumber));
        return;
    }
    if (command->kind == CommandKind::LOGIN)
        _frames.handleLogin(frame.timestamp);
    corelib::ServerTime::setTimeStampInMilliSeconds(
        millisecondsOf(frame), double(platform::Loop::current().now() - command->sentAt));
    if (!command->answer(frame.content))
        _owner.handleAnswerFailed();
    if (command->kind == CommandKind::KEEP_ALIVE)
        checkForMissingAnswer(command->sentAt);
    // Whatever the answer did: it may have given the session, or ended it.
    if (!mustAskOneByOne() || !_commands.isAnswerAwaited())
        sendNext();
    if (_isLoggedIn && !areAnswersAwaited()) {
        _linesCutShort = 0; // This line has lasted.
        _reconnectPause.reset();
    }
}

/// What a slow line brings comes before the answer to a later keep-alive command: there it is not missing.
void ConnectionManager::checkForMissingAnswer(int64_t pingSentAt) {
    const int64_t latest = std::min(pingSentAt, platform::Loop::current().now() - ConnectionConsts::ANSWER_PATIENCE);
    const auto missed = _commands.findMissed(latest);
    if (!missed)
        return;
    if (std::exchange(missed->wasMissed, true)) {
        Logger::logError(this, "never answered: " + missed->uniqName());
        askOneByOne(); // Perhaps it was one of too many.
        _owner.restartSession();
    } else {
        // It is asked again on the next one, and not done twice.
        _socketManager->giveUp("no answer to " + missed->uniqName());
    }
}

ProtoModuleEventsManager& ConnectionManager::eventsOf(int moduleId) {
    return _eventsManagersByModuleId.try_emplace(moduleId, moduleId).first->second;
}

void ConnectionManager::addModuleAllEventsHandler(int moduleId, AllEventsCallback handler) {
    eventsOf(moduleId).addAllEventsHandler(std::move(handler));
}

void ConnectionManager::removeModuleAllEventHandler(int moduleId, const AllEventsCallback& handler) {
    eventsOf(moduleId).removeAllEventsHandler(handler);
}

void ConnectionManager::addModuleEventHandler(int moduleId, int eventId, EventCallback handler) {
    eventsOf(moduleId).addEventHandler(eventId, std::move(handler));
}

void ConnectionManager::removeModuleEventHandler(int moduleId, int eventId, const EventCallback& handler) {
    eventsOf(moduleId).removeEventHandler(eventId, handler);
}

// --- Losing and regaining the server ---

void ConnectionManager::handleConnectionLost(ConnectionError error) {
    Logger::logWarning(this, "connection error: " + std::string(toText(error)));
    _pingTimer.stop();
    if (_isLoggedIn && _commands.isAnswerAwaited() && error != ConnectionError::SOCKET_SILENT)
        countLineCutShort();
    _isLoggedIn = false;
    const bool hadSession = !_sessionId.empty();
    _frames.handleLineLost();
    if (hadSession && _sessionId.empty())
        return; // What was held back has ended it for good.
    _commands.handleLineLost();

    switch (error) {
    case ConnectionError::PARSING_ERROR:
        _owner.reportError(toText(error));
        _owner.restartSession();
        return;
    case ConnectionError::SOCKET_CLOSED:
    case ConnectionError::SOCKET_SILENT:
        _owner.showConnectionError("app_server_disconnect", false);
        break;
    case ConnectionError::SOCKET_IOERROR:
    case ConnectionError::SOCKET_SECURITY_ERROR:
        break;
    case ConnectionError::SOCKET_CONNECT_ERROR:
    case ConnectionError::SOCKET_INVALID:
        _owner.showConnectionError("app_server_not_available", true);
        return;
    }
    _owner.setConnecting(true);
    _owner.waitForInternet({this, &ConnectionManager::reconnect});
}

/// A server that is asked too much at once may close the line without a word, each time. Bad reception looks different:
/// a radio that fails closes nothing, and now and then all that was asked is answered before the next failure.
void ConnectionManager::countLineCutShort() {
    if (++_linesCutShort == ConnectionConsts::MOST_LINES_CUT_SHORT)
        askOneByOne();
}

void ConnectionManager::reconnect() {
    _owner.showConnectionError("app_server_reconnect", false);
    _reconnectTimer.start(_reconnectPause.nextMilliseconds(), {this, &ConnectionManager::connect});
}

void ConnectionManager::continueSession() {
    if (_sessionId.empty())
        _owner.restartSession();
    else
        _owner.login({this, &ConnectionManager::resume});
}

void ConnectionManager::resume() {
    if (_linesCutShort < ConnectionConsts::MOST_LINES_CUT_SHORT)
        _reconnectPause.reset(); // Else when this one has lasted.
    _owner.handleSessionContinued();
    size_t repeated = _commands.repeatSent();
    Logger::logInfo(this, "session continued, commands to be repeated: " + std::to_string(repeated));
    for (; repeated > 0 && canSend() && !mustAskOneByOne(); --repeated)
        sendCommand(_commands.getNextCommand());
}

} // namespace game::connection
