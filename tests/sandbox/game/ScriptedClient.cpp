#include "tests/sandbox/game/ScriptedClient.h"

#include "proto/Codec.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/ClientFrame.h"

namespace tests {

namespace {

namespace auth = proto::auth;

constexpr int PAUSE = 500;   ///< Before the next try to connect.
constexpr int WATCH = 5'000; ///< Then the client asks whether somebody is there, and gives up after as long again.

uint64_t numberAt(const std::string& bytes, size_t at, size_t size) {
    uint64_t number = 0;
    for (size_t i = size; i-- > 0;)
        number = number << 8 | uint8_t(bytes[at + i]);
    return number;
}

} // namespace

void ScriptedClient::connect() {
    _received.clear();
    _isSilent = false;
    _bytesToSend = _bytesToReceive = ENDLESS;
    _connection =
        platform::create<platform::TcpConnection>(platform::TcpHandlers{.connected = {this, &ScriptedClient::login},
            .received = {this, &ScriptedClient::receive},
            .closed = {this, &ScriptedClient::breakLine},
            .failed = {this, &ScriptedClient::breakLine}});
    _connection->connect("127.0.0.1", _port, 5'000);
}

void ScriptedClient::destroy() {
    _connection->abort();
    _connection->dispose();
}

void ScriptedClient::breakLine() {
    _isReady = false;
    _watch.stop();
    _connection->abort();
    _connection->dispose();
    _pause.start(PAUSE, {this, &ScriptedClient::connect});
}

void ScriptedClient::login() {
    auth::loginByDevice::Request request;
    request.set_key_string(_key + "|1.0.0");
    _loginNumber = ++_lastNumber;
    send(_loginNumber, {auth::ModId::MODULE_ID, auth::CommandIds::LOGIN_BY_DEVICE, proto::Codec::encode(request), {}});
    watch();
}

void ScriptedClient::handleLogin(const std::string& content) {
    auth::LoginResponse answer;
    proto::Codec::decode(content, answer);
    if (answer.error_code() < 0) {
        _listener.lost();
        return;
    }
    const bool isFirst = _session.empty();
    _session = answer.session_id();
    _isReady = true;
    for (const auto& [number, command] : _unanswered)
        if (_isReady) // The line may break in between.
            send(number, command);
    if (isFirst)
        _listener.started();
}

void ScriptedClient::ask(
    int moduleId, int commandId, Message* request, std::function<void(const std::string&)> answered) {
    const auto& command = _unanswered[++_lastNumber] = {
        moduleId, commandId, request ? proto::Codec::encode(*request) : "", std::move(answered)};
    if (_isReady)
        send(_lastNumber, command);
}

void ScriptedClient::send(uint32_t number, const Command& command) {
    if (_isSilent)
        return;
    const std::string frame =
        sandbox::game::ClientFrame{_session, command.moduleId, number, command.commandId, command.message}.toBytes();
    _connection->write(frame.substr(0, _bytesToSend));
    if (frame.size() >= _bytesToSend)
        breakLine();
    else if (_bytesToSend != ENDLESS)
        _bytesToSend -= frame.size();
}

void ScriptedClient::receive() {
    std::string bytes = _connection->read();
    if (_isSilent)
        return;
    const bool isCut = bytes.size() >= _bytesToReceive;
    if (isCut)
        bytes.resize(_bytesToReceive);
    else if (_bytesToReceive != ENDLESS)
        _bytesToReceive -= bytes.size();
    _received += bytes;
    watch();
    const auto connection = _connection;
    while (connection == _connection && !connection->isDisposed() && _received.size() >= 16 &&
           _received.size() >= 16 + numberAt(_received, 12, 4)) {
        const std::string frame = _received.substr(0, 16 + numberAt(_received, 12, 4));
        _received.erase(0, frame.size());
        handleFrame(uint32_t(numberAt(frame, 0, 4)), numberAt(frame, 4, 8), frame.substr(16));
    }
    if (isCut && !connection->isDisposed())
        breakLine();
}

void ScriptedClient::handleFrame(uint32_t number, uint64_t timestamp, const std::string& content) {
    if (timestamp <= _lastTimestamp)
        return;
    _lastTimestamp = timestamp;
    if (number == 0) {
        _listener.event(uint8_t(content[1]), uint8_t(content[0]), content.substr(2));
    } else if (number == _loginNumber) {
        handleLogin(content);
    } else if (auto command = _unanswered.extract(number); command && command.mapped().answered) {
        command.mapped().answered(content);
    }
}

void ScriptedClient::watch() {
    _isAwaitingPing = false;
    _watch.startRepeating(WATCH, whileAlive([this] {
        if (std::exchange(_isAwaitingPing, true))
            breakLine();
        else if (_isReady)
            ask(proto::main::ModId::MODULE_ID, proto::main::CommandIds::PING);
    }));
}

} // namespace tests
