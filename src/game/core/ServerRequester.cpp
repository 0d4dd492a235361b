#include "game/core/ServerRequester.h"

#include "game/core/Core.h"

namespace game::core {

void ServerRequester::send(std::shared_ptr<ClientCommand> command, Options options) {
    command->transferData = std::move(options.transferData);
    core::Core::connection().pushCommand(std::move(command), options.isUrgent);
}

} // namespace game::core
