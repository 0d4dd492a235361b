#pragma once

#include "game/connection/ClientCommand.h"
#include "proto/Command.h"

#include <vector>

namespace google::protobuf {
class EnumDescriptor;
}

namespace game::core {

using connection::AnswerCallback;
using connection::ClientCommand;
using connection::Message;

struct AskOptions {
    std::vector<int> expected = {}; ///< Refusals that are no faults: only the caller hears of them.
    bool isQuiet = false;           ///< All of them.
    bool isUrgent = false;
    bool isOptional = false;     ///< Nobody waits for the answer: if it never comes, all goes on.
    bool countsEachTime = false; ///< The player sees at once what he has done, and may undo it before the answer.
};

/// How managers speak to the server: one message out, one answer back.
///
///     ask<shop::shopBuyItem>(request, {this, &ShopManager::handleBought}, {this, &ShopManager::handleRefused});
///
/// Commands without a `Request` are asked without one. The answer's class is named only where it is not the usual.
class ServerRequester {
public:
    template <class Answer>
    using Succeeded = platform::Callback<void(std::type_identity_t<Answer>& answer)>;
    /// With the code, which is below 0.
    using Refused = platform::Callback<void(int errorCode)>;

    /// One of both callbacks is called, once, unless an optional question is never answered. A refusal, or an answer
    /// that can't be read, is reported to the player first.
    template <class Command, class Answer = proto::AnswerTo<Command>>
    static void ask(const proto::RequestOf<Command>& request, Succeeded<Answer> succeeded, Refused refused = {},
        const AskOptions& options = {}) {
        const auto handle = [succeeded = std::move(succeeded), refused = std::move(refused), options](
                                Answer& answer, ClientCommand& command) {
            if (command.errorCode() >= 0) {
                succeeded(answer);
                return;
            }
            report(command, errorsOf<Command>(), options);
            refused(command.errorCode());
        };
        const auto command = makeCommand<Command, Answer>(request, handle);
        command->isOptional = options.isOptional;
        command->countsEachTime = options.countsEachTime;
        send(command, options.isUrgent);
    }
    template <class Command, class Answer = proto::AnswerTo<Command>>
    requires(!requires { typename Command::Request; }) static void ask(
        Succeeded<Answer> succeeded, Refused refused = {}, AskOptions options = {}) {
        ask<Command, Answer>(proto::RequestOf<Command>(), std::move(succeeded), std::move(refused), std::move(options));
    }

    /// Asks now what a manager will ask soon, and then be answered sooner.
    template <class Command>
    static void askAhead(const proto::RequestOf<Command>& request = {}) {
        sendAhead(makeCommand<Command>(request));
    }

    /// For who sends it himself, and takes its answer whatever it says.
    template <class Command, class Answer = proto::AnswerTo<Command>>
    static std::shared_ptr<ClientCommand> makeCommand(
        const proto::RequestOf<Command>& request = {}, AnswerCallback callback = {}) {
        auto command = std::make_shared<ClientCommand>(proto::moduleOf<Command>(), proto::commandOf<Command>(),
            std::make_shared<proto::RequestOf<Command>>(request));
        command->template setCallback<Answer>(std::move(callback));
        return command;
    }

private:
    template <class Command>
    static const google::protobuf::EnumDescriptor* errorsOf() {
        if constexpr (requires { typename Command::Errors; })
            return Command::Errors::Value_descriptor();
        else
            return nullptr;
    }

    static void report(
        const ClientCommand& command, const google::protobuf::EnumDescriptor* errors, const AskOptions& options);
    static void send(std::shared_ptr<ClientCommand> command, bool isUrgent = false);
    static void sendAhead(const std::shared_ptr<ClientCommand>& command);
};

} // namespace game::core

namespace game {
using core::AnswerCallback;
using core::ClientCommand;
using core::Message;
using core::ServerRequester;
} // namespace game
