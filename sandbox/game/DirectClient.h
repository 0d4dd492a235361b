#pragma once

#include "proto/Codec.h"
#include "sandbox/game/GameServer.h"

namespace sandbox::game {

/// A player's client in the server's own process: it needs no connection, and has its answers at once. What the server
/// tells besides them it does not hear.
class DirectClient : public Line {
public:
    DirectClient(GameServer& server, const std::string& deviceKey);
    ~DirectClient() override { _server.handleClosed(*this); }

    template <class Answer, class Request = NoRequest>
    Answer ask(int moduleId, int commandId, Request request = {}) {
        Answer answer;
        proto::Codec::decode(askForBytes(moduleId, commandId, proto::Codec::encode(request)), answer);
        return answer;
    }
    std::string askForBytes(int moduleId, int commandId, const std::string& message);
    /// Most commands name one thing by its number, in the first field of their requests. Answers an error's code, or 0.
    int order(int moduleId, int commandId, int id);

    void send(std::string bytes) override;
    void close() override {}

private:
    GameServer& _server;
    std::string _session;
    uint32_t _lastNumber = 0;
    std::string _answer;
};

} // namespace sandbox::game
