#pragma once

#include "game/connection/ClientCommand.h"
#include "proto/Names.h"

#include <vector>

namespace google::protobuf {
class EnumDescriptor;
}
namespace proto::common {
class DefaultResponse;
}

namespace game::core {

using connection::AnswerCallback;
using connection::ClientCommand;
using connection::Message;

struct AskOptions {
    std::vector<int> expected = {}; ///< Refusals that are no faults: only the caller hears of them.
    bool isQuiet = false;           ///< All of them.
    bool isUrgent = false;
    int commandId = 0; ///< Only where the protocol spells it otherwise than its message.
};

/// How managers speak to the server: one message out, one answer back.
///
///     ask<shop::shopBuyItem>(request, {this, &ShopManager::handleBought}, {this, &ShopManager::handleRefused});
class ServerRequester {
    template <class Command>
    struct AnswerTo {
        using Type = proto::common::DefaultResponse;
    };
    template <class Command>
    requires requires { typename Command::Response; }
    struct AnswerTo<Command> {
        using Type = typename Command::Response;
    };
    template <class Command>
    static constexpr bool HAS_REQUEST = requires {
        typename Command::Request;
    };

public:
    template <class Answer>
    using Succeeded = platform::Callback<void(std::type_identity_t<Answer>& answer)>;
    /// With the code, which is below 0.
    using Refused = platform::Callback<void(int errorCode)>;

    /// The command is named by the message that holds its `Request`, `Response` and `Errors`; what it lacks of them is
    /// the usual. One of both callbacks is called, once. A refusal, or an answer that can't be read, is reported to the
    /// player first.
    template <class Command, class Answer = typename AnswerTo<Command>::Type>
    static void ask(const typename Command::Request& request, Succeeded<Answer> succeeded, Refused refused = {},
        AskOptions options = {}) {
        sendCommand<Command, Answer>(std::make_shared<typename Command::Request>(request), std::move(succeeded),
            std::move(refused), std::move(options));
    }
    template <class Command, class Answer = typename AnswerTo<Command>::Type>
    requires(!HAS_REQUEST<Command>) static void ask(
        Succeeded<Answer> succeeded, Refused refused = {}, AskOptions options = {}) {
        sendCommand<Command, Answer>(nullptr, std::move(succeeded), std::move(refused), std::move(options));
    }

    // For who takes each answer himself, whatever it says.
    template <class Answer>
    static void sendRequest(int moduleId, int commandId, AnswerCallback callback) {
        send(makeCommand<Answer>(moduleId, commandId, nullptr, std::move(callback)));
    }

    template <class Answer>
    static std::shared_ptr<ClientCommand> makeCommand(
        int moduleId, int commandId, std::shared_ptr<Message> request, AnswerCallback callback) {
        auto command = std::make_shared<ClientCommand>(moduleId, commandId, std::move(request));
        command->template setCallback<Answer>(std::move(callback));
        return command;
    }

private:
    template <class Command, class Answer>
    static void sendCommand(
        std::shared_ptr<Message> request, Succeeded<Answer> succeeded, Refused refused, AskOptions options) {
        const bool isUrgent = options.isUrgent;
        const int commandId = options.commandId;
        send(makeCommand<Answer>(proto::Names::moduleOf(Command::descriptor()),
                 commandId ? commandId : proto::Names::commandOf(Command::descriptor()), std::move(request),
                 [succeeded = std::move(succeeded), refused = std::move(refused), options = std::move(options)](
                     Answer& answer, ClientCommand& command) {
                     if (command.errorCode() >= 0) {
                         succeeded(answer);
                         return;
                     }
                     report(command, errorsOf<Command>(), options);
                     refused(command.errorCode());
                 }),
            isUrgent);
    }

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
};

} // namespace game::core

namespace game {
using core::AnswerCallback;
using core::ClientCommand;
using core::Message;
using core::ServerRequester;
} // namespace game
