#pragma once

#include "proto/Codec.h"
#include "proto/ErrorCode.h"
#include "sandbox/game/GameServer.h"

namespace sandbox::game {

/// A player's client in the server's own process: it needs no connection, and has its answers at once. What the server
/// tells besides them it does not hear.
class DirectClient : public Line {
public:
    DirectClient(GameServer& server, const std::string& deviceKey);
    ~DirectClient() override { _server.handleClosed(*this); }

    template <class Command, class Answer = proto::AnswerTo<Command>>
    Answer ask(proto::RequestOf<Command> request = {}) {
        return answerTo<Command, Answer>(proto::Codec::encode(request));
    }
    /// Most commands name one thing by its number, in the first field of their requests. Answers an error's code, or 0.
    template <class Command>
    int order(int id = 0) {
        return proto::ErrorCode::of(answerTo<Command, proto::AnswerTo<Command>>(requestFor(id)));
    }
    /// Whatever it is; answers the bytes of the answer.
    std::string send(int moduleId, int commandId, const std::string& request);

    void send(std::string bytes) override;
    void close() override {}

private:
    template <class Command, class Answer>
    Answer answerTo(const std::string& request) {
        Answer answer;
        proto::Codec::decode(send(proto::moduleOf<Command>(), proto::commandOf<Command>(), request), answer);
        return answer;
    }
    static std::string requestFor(int id);

    GameServer& _server;
    std::string _session;
    uint32_t _lastNumber = 0;
    std::string _answer;
};

} // namespace sandbox::game
