#include "game/connection/ConnectionManager.h"

#include "corelib/Logger.h"
#include "corelib/ServerTime.h"
#include "corelib/console/Console.h"
#include "proto/Names.h"
#include "proto/main.pb.h"

#include <algorithm>

namespace game::connection {

using corelib::Logger;

namespace {

constexpr int LAST_MODULE = 14;

} // namespace

void ConnectionManager::initInstance() {
    corelib::Console::setTagColor(std::string(ConnectionConsts::TAG_REQUEST), 0x00FFA9);
    corelib::Console::setTagColor(std::string(ConnectionConsts::TAG_RESPONSE), 0x00C7FF);
    corelib::Console::setTagColor(std::string(ConnectionConsts::TAG_EVENT), 0xADFF00);
    for (int moduleId = 0; moduleId <= LAST_MODULE; ++moduleId)
        if (proto::Names::hasEvents(moduleId))
            _eventsManagersByModuleId.emplace(moduleId, moduleId);
    _socketManager = platform::create<SocketManager>(_connector);
    _socketManager->setHandlers({.connected = {this, &ConnectionManager::handleSocketConnected},
                                 .received = {this, &ConnectionManager::processServerMessage},
                                 .failed = {this, &ConnectionManager::handleConnectionLost}});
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
    _lastReceivedTimestamp = 0; // The next server's clock may stand behind this one's.
    _reconnectPause.reset();
    _commandsForAnswerList.clear();
    _sessionCommandsForSend.destroyCommands();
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
    _sessionCommandsForSend.pushCommand(std::move(command), isUrgent);
    if (isUrgent || _commandsForAnswerList.empty())
        sendNext();
}

void ConnectionManager::sendAuthCommand(std::shared_ptr<ClientCommand> command) {
    Logger::logInfo(this, "send auth command: " + command->uniqName() +
                              ", number: " + std::to_string(command->commandNumber()));
    command->belongsToConnection = true;
    if (_socketManager->isConnected())
        sendCommand(std::move(command));
}

void ConnectionManager::sendNext() {
    if (!_isLoggedIn || !_socketManager->isConnected())
        return;
    if (auto command = _sessionCommandsForSend.getNextCommand())
        sendCommand(std::move(command));
}

void ConnectionManager::sendCommand(std::shared_ptr<ClientCommand> command) {
    Logger::logInfo(ConnectionConsts::TAG_REQUEST,
                    command->uniqName() + "\ncommand: " + std::to_string(command->commandNumber()) + ", session: " +
                        (_sessionId.empty() ? "null" : "***") + "\nmessage: " + command->logText() + "\n");
    command->sentAt = platform::Loop::current().now();
    _commandsForAnswerList.push_back(command);
    _socketManager->sendCommand(*command, _sessionId);
    _pingTimer.start(ConnectionConsts::PING_REPEAT_DELAY, {this, &ConnectionManager::ping});
}

void ConnectionManager::ping() {
    if (!_isLoggedIn || !_socketManager->isConnected())
        return;
    auto command = std::make_shared<ClientCommand>(proto::main::ModId::MODULE_ID, proto::main::CommandIds::PING);
    command->belongsToConnection = true;
    sendCommand(std::move(command));
}

// --- What the server sends ---

void ConnectionManager::processServerMessage(const ServerFrame& frame) {
    if (!isNew(frame))
        return;
    if (frame.isEvent())
        processEvent(frame);
    else
        processAnswer(frame);
}

bool ConnectionManager::isNew(const ServerFrame& frame) {
    if (frame.timestamp > _lastReceivedTimestamp) {
        _lastReceivedTimestamp = frame.timestamp;
        return true;
    }
    Logger::logWarning(this,
                       "Skip already received server message for command: " + std::to_string(frame.commandNumber) +
                           "\nmessage ts: " + std::to_string(frame.timestamp) +
                           ", minimum ts: " + std::to_string(_lastReceivedTimestamp));
    return false;
}

void ConnectionManager::processEvent(const ServerFrame& frame) {
    if (frame.content.size() < 2)
        return;
    const int eventId = uint8_t(frame.content[0]);
    const int moduleId = uint8_t(frame.content[1]);
    const auto manager = _eventsManagersByModuleId.find(moduleId);
    if (manager != _eventsManagersByModuleId.end())
        manager->second.processAndDeliverEvent(eventId, std::string_view(frame.content).substr(2));
    else
        Logger::logWarning(ConnectionConsts::TAG_EVENT,
                           "Not registered proto manager for: (moduleId: " + std::to_string(moduleId) +
                               ", eventId: " + std::to_string(eventId) + ")");
}

void ConnectionManager::processAnswer(const ServerFrame& frame) {
    const auto place =
        std::find_if(_commandsForAnswerList.begin(), _commandsForAnswerList.end(),
                     [&](const auto& command) { return command->commandNumber() == frame.commandNumber; });
    if (place == _commandsForAnswerList.end()) {
        Logger::logError(this, "Unexpected answer for command: " + std::to_string(frame.commandNumber));
        return;
    }
    const auto command = *place;
    _commandsForAnswerList.erase(place);
    corelib::ServerTime::setTimeStampInMilliSeconds(double(frame.timestamp) / 1000);
    command->answer(frame.content);
    sendNext(); // Whatever the answer did: it may have given the session, or ended it.
}

void ConnectionManager::addModuleAllEventsHandler(int moduleId, AllEventsCallback handler) {
    const auto manager = _eventsManagersByModuleId.find(moduleId);
    if (manager != _eventsManagersByModuleId.end())
        manager->second.addAllEventsHandler(std::move(handler));
}

void ConnectionManager::removeModuleAllEventHandler(int moduleId, const AllEventsCallback& handler) {
    const auto manager = _eventsManagersByModuleId.find(moduleId);
    if (manager != _eventsManagersByModuleId.end())
        manager->second.removeAllEventsHandler(handler);
}

void ConnectionManager::addModuleEventHandler(int moduleId, int eventId, EventCallback handler) {
    const auto manager = _eventsManagersByModuleId.find(moduleId);
    if (manager != _eventsManagersByModuleId.end())
        manager->second.addEventHandler(eventId, std::move(handler));
}

void ConnectionManager::removeModuleEventHandler(int moduleId, int eventId, const EventCallback& handler) {
    const auto manager = _eventsManagersByModuleId.find(moduleId);
    if (manager != _eventsManagersByModuleId.end())
        manager->second.removeEventHandler(eventId, handler);
}

// --- Losing and regaining the server ---

void ConnectionManager::handleConnectionLost(ConnectionError error) {
    Logger::logWarning(this, "connection error: " + std::string(toText(error)));
    _pingTimer.stop();
    _isLoggedIn = false;
    std::erase_if(_commandsForAnswerList, [](const auto& command) { return command->belongsToConnection; });

    switch (error) {
    case ConnectionError::PARSING_ERROR:
        _owner.reportError(toText(error));
        restartSession();
        return;
    case ConnectionError::SOCKET_CLOSED:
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

void ConnectionManager::reconnect() {
    _owner.showConnectionError("app_server_reconnect", false);
    _reconnectTimer.start(_reconnectPause.nextMilliseconds(), {this, &ConnectionManager::connect});
}

void ConnectionManager::continueSession() {
    if (_sessionId.empty())
        restartSession();
    else
        _owner.login({this, &ConnectionManager::resume}, {this, &ConnectionManager::restartSession});
}

void ConnectionManager::resume() {
    Logger::logInfo(this, "session continued");
    _reconnectPause.reset();
    _owner.handleSessionContinued();
    const auto unanswered = std::exchange(_commandsForAnswerList, {});
    if (!unanswered.empty())
        Logger::logInfo(this, "resending commands waiting for answer, len: " + std::to_string(unanswered.size()));
    for (const auto& command : unanswered)
        pushCommand(command);
}

void ConnectionManager::restartSession() {
    _owner.restartSession();
}

} // namespace game::connection
