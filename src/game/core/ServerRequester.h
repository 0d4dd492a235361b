#pragma once

#include "game/connection/ClientCommand.h"

namespace game::core {

using connection::AnswerCallback;
using connection::ClientCommand;
using connection::Message;

struct RequestOptions {
    std::any transferData = {};
    bool isUrgent = false;
};

/// How managers speak to the server: one message out, one answer back.
///
///     sendRequest<DefaultResponse>(
///         MODULE_ID, CommandIds::SHOP_BUY_ITEM, request, {this, &ShopManager::handleBought});
class ServerRequester {
public:
    using Options = RequestOptions;

    template <class Answer>
    static void sendRequest(int moduleId, int commandId, AnswerCallback callback, Options options = {}) {
        send(makeCommand<Answer>(moduleId, commandId, nullptr, std::move(callback)), std::move(options));
    }
    template <class Answer, class Request>
    static void sendRequest(
        int moduleId, int commandId, const Request& request, AnswerCallback callback, Options options = {}) {
        send(makeCommand<Answer>(moduleId, commandId, std::make_shared<Request>(request), std::move(callback)),
            std::move(options));
    }

    template <class Answer>
    static std::shared_ptr<ClientCommand> makeCommand(
        int moduleId, int commandId, std::shared_ptr<Message> request, AnswerCallback callback) {
        auto command = std::make_shared<ClientCommand>(moduleId, commandId, std::move(request));
        command->template setCallback<Answer>(std::move(callback));
        return command;
    }

private:
    static void send(std::shared_ptr<ClientCommand> command, Options options);
};

} // namespace game::core

namespace game {
using core::AnswerCallback;
using core::ClientCommand;
using core::Message;
using core::ServerRequester;
} // namespace game
