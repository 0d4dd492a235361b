#include "game/core/ServerRequester.h"

#include "game/core/Core.h"
#include "game/core/GameErrorsProcessor.h"

#include <algorithm>

namespace game::core {

void ServerRequester::report(
    const ClientCommand& command, const google::protobuf::EnumDescriptor* errors, const AskOptions& options) {
    if (!options.isQuiet && std::ranges::find(options.expected, command.errorCode()) == options.expected.end())
        GameErrorsProcessor::getInstance().handleServerResponseError(
            corelib::LogSource::ofClass<ServerRequester>(), command, command.errorCode(), errors);
}

void ServerRequester::send(std::shared_ptr<ClientCommand> command, Options options) {
    command->transferData = std::move(options.transferData);
    core::Core::connection().pushCommand(std::move(command), options.isUrgent);
}

} // namespace game::core
