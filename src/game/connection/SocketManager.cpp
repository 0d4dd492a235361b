#include "game/connection/SocketManager.h"

#include "corelib/Logger.h"
#include "platform/Error.h"
#include "platform/Guard.h"

namespace game::connection {

using corelib::Logger;

namespace {

void appendNumber(std::string& bytes, uint32_t number, int size) {
    for (int i = 0; i < size; ++i)
        bytes += char(number >> (8 * i) & 0xFF);
}

} // namespace

void SocketManager::connect(const ServerAddress& address) {
    disconnect();
    _reader = FrameReader();
    Logger::logInfo(this, "Connecting to " + address.host + ":" + std::to_string(address.port));
    try {
        _socket = _connector({
            .connected = {this, &SocketManager::handleConnected},
            .received = {this, &SocketManager::readFrames},
            .closed = whileAlive([this] {
                Logger::logWarning(this, "socketCloseHandler called");
                fail(ConnectionError::SOCKET_CLOSED);
            }),
            .failed = whileAlive([this](const std::string& reason) {
                Logger::logError(this, "Socket IO Error: " + reason);
                fail(ConnectionError::SOCKET_IOERROR);
            }),
        });
        _socket->connect(address.host, address.port, SOCKET_TIMEOUT);
    } catch (const std::exception& error) {
        Logger::logError(this, error.what());
        fail(ConnectionError::SOCKET_CONNECT_ERROR);
    }
}

void SocketManager::disconnect() {
    _silenceTimer.stop();
    if (!_socket)
        return;
    Logger::logInfo(this, "Closing current socket");
    std::exchange(_socket, nullptr)->dispose();
}

void SocketManager::handleConnected() {
    Logger::logInfo(this, "Server connected");
    _handlers.connected();
}

void SocketManager::sendCommand(const ClientCommand& command, const std::string& sessionId) {
    if (!_socket)
        throw platform::Error("Send command without socket");
    if (!_socket->isConnected())
        throw platform::Error("Send command with not connected socket");

    const std::string message = command.encodedMessage();
    std::string frame;
    appendNumber(frame, uint32_t(sessionId.size()), 2);
    frame += sessionId;
    appendNumber(frame, uint32_t(command.moduleId()), 2);
    appendNumber(frame, command.commandNumber(), 4);
    appendNumber(frame, uint32_t(message.size()) + 2, 4); // The command's id counts as content.
    appendNumber(frame, uint32_t(command.commandId()), 2);
    frame += message;
    _lastSentAt = platform::Loop::current().now();
    if (!_socket->write(frame)) {
        Logger::logError(this, "Can't write to the socket");
        fail(ConnectionError::SOCKET_INVALID);
    }
}

void SocketManager::readFrames() {
    // A frame's handler may close this connection or open another: then the rest of these bytes is nobody's.
    const auto socket = _socket;
    _reader.append(socket->read());
    while (_socket == socket) {
        ServerFrame frame;
        switch (_reader.next(frame)) {
        case FrameState::READY:
            _lastReceivedAt = platform::Loop::current().now();
            _silenceTimer.stop();
            platform::Guard::run([&] { _handlers.received(frame); });
            break;
        case FrameState::INCOMPLETE:
            return;
        case FrameState::BROKEN:
            Logger::logError(this, "Packet its so BIG: " + std::to_string(_reader.brokenSize()) +
                                       ", limit: " + std::to_string(FrameReader::MAX_CONTENT_SIZE) +
                                       ", commandNumber: " + std::to_string(_reader.brokenCommandNumber()) +
                                       ", dropped bytes: " + std::to_string(_reader.pendingBytes()));
            disconnect();
            fail(ConnectionError::PARSING_ERROR);
            return;
        }
    }
}

void SocketManager::expectFrame(int milliseconds) {
    _silenceTimer.start(milliseconds, {this, [this] { giveUp("the line is silent"); }});
}

void SocketManager::giveUp(std::string_view reason) {
    Logger::logWarning(this, reason);
    disconnect();
    fail(ConnectionError::SOCKET_SILENT);
}

void SocketManager::fail(ConnectionError error) {
    _socket = nullptr;
    _silenceTimer.stop();
    _handlers.failed(error);
}

} // namespace game::connection
