#include "game/connection/ClientCommandsQueue.h"

#include "corelib/Logger.h"

#include <algorithm>

namespace game::connection {

using corelib::Logger;
using corelib::LogSource;

void ClientCommandsQueue::pushCommand(std::shared_ptr<ClientCommand> command) {
    auto& queue = command->isUrgent ? _urgentCommandsQueue : _notUrgentCommandsQueue;
    const auto known =
        std::find_if(queue.begin(), queue.end(), [&](const auto& q) { return q->isDuplicateWith(*command); });
    if (known != queue.end() && !command->countsEachTime) {
        Logger::logWarning(LogSource::ofClass<ClientCommandsQueue>(),
            "Skip duplicated command: " + std::to_string(command->commandNumber()) + ", moduleId: " +
                std::to_string(command->moduleId()) + ", commandId: " + std::to_string(command->commandId()));
        if (!command->isRefreshing || !(*known)->isRefreshing) // Else the same manager has asked both.
            (*known)->join(std::move(command));
        return;
    }
    queue.push_back(std::move(command));
    if (queue.size() > MAX_QUEUE_LEN)
        Logger::logError(LogSource::ofClass<ClientCommandsQueue>(), "Commands queue full!");
}

void ClientCommandsQueue::putBack(const std::vector<std::shared_ptr<ClientCommand>>& commands) {
    _urgentCommandsQueue.insert(_urgentCommandsQueue.begin(), commands.begin(), commands.end());
}

std::shared_ptr<ClientCommand> ClientCommandsQueue::getNextCommand() {
    auto& queue = _urgentCommandsQueue.empty() ? _notUrgentCommandsQueue : _urgentCommandsQueue;
    if (queue.empty())
        return nullptr;
    auto command = std::move(queue.front());
    queue.pop_front();
    return command;
}

void ClientCommandsQueue::destroyCommands() {
    _urgentCommandsQueue.clear();
    _notUrgentCommandsQueue.clear();
}

} // namespace game::connection
