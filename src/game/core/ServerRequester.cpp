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

void ServerRequester::send(std::shared_ptr<ClientCommand> command, bool isUrgent) {
    core::Core::connection().pushCommand(std::move(command), isUrgent);
}

void ServerRequester::sendAhead(const std::shared_ptr<ClientCommand>& command) {
    core::Core::connection().askAhead(command);
}

} // namespace game::core
