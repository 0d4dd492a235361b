#pragma once

#include "platform/TcpConnection.h"
#include "platform/Timer.h"

#include <google/protobuf/message.h>

#include <functional>
#include <map>

namespace tests {

/// One process of a client without pictures. It keeps the rules of the line: numbers its commands, repeats on the next
/// line what was not answered, drops what it has heard. Its line breaks on request.
class ScriptedClient : public platform::Object {
public:
    using Message = google::protobuf::Message;
    struct Listener {
        std::function<void()> started; ///< The session stands, the first time.
        std::function<void()> lost;    ///< The server forgot the session.
        std::function<void(int moduleId, int eventId, const std::string&)> event;
    };

    void ask(
        int moduleId, int commandId, Message* request = nullptr, std::function<void(const std::string&)> answered = {});

    /// After so many more bytes the line breaks.
    void cutAfterSending(size_t bytes) { _bytesToSend = bytes; }
    void cutAfterReceiving(size_t bytes) { _bytesToReceive = bytes; }
    /// The line stands and carries nothing, until the client gives it up.
    void silence() { _isSilent = true; }

protected:
    ScriptedClient(int port, std::string key, Listener listener)
        : _port(port), _key(std::move(key)), _listener(std::move(listener)) {}
    void initInstance() override { connect(); }
    void destroy() override;

private:
    static constexpr size_t ENDLESS = size_t(-1);
    struct Command {
        int moduleId;
        int commandId;
        std::string message;
        std::function<void(const std::string&)> answered;
    };

    void connect();
    void login();
    void handleLogin(const std::string& content);
    void receive();
    void handleFrame(uint32_t number, uint64_t timestamp, const std::string& content);
    void send(uint32_t number, const Command& command);
    void breakLine();
    void watch();

    int _port;
    std::string _key;
    Listener _listener;
    std::shared_ptr<platform::TcpConnection> _connection;
    platform::Timer _pause;
    platform::Timer _watch; ///< While nothing comes in.
    bool _isAwaitingPing = false;

    std::string _session;
    bool _isReady = false; ///< Logged in on this line.
    uint32_t _lastNumber = 0;
    uint32_t _loginNumber = 0;
    uint64_t _lastTimestamp = 0;
    std::map<uint32_t, Command> _unanswered;
    std::string _received;
    size_t _bytesToSend = ENDLESS;
    size_t _bytesToReceive = ENDLESS;
    bool _isSilent = false;
};

} // namespace tests
