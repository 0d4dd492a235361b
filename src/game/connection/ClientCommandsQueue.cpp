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
        if (!command->isRefreshing() || !(*known)->isRefreshing()) // Else the same manager has asked both.
            (*known)->join(std::move(command));
        return;
    }
    queue.push_back(std::move(command));
    if (queue.size() > MAX_QUEUE_LEN)
        Logger::logError(LogSource::ofClass<ClientCommandsQueue>(), "Commands queue full!");
}

std::shared_ptr<ClientCommand> ClientCommandsQueue::getNextCommand() {
    auto& queue = _urgentCommandsQueue.empty() ? _notUrgentCommandsQueue : _urgentCommandsQueue;
    auto command = std::move(queue.front());
    queue.pop_front();
    return command;
}

std::shared_ptr<ClientCommand> ClientCommandsQueue::takeSent(uint32_t number) {
    const auto place = std::ranges::find(_sentCommands, number, &ClientCommand::commandNumber);
    if (place == _sentCommands.end())
        return nullptr;
    auto command = std::move(*place);
    _sentCommands.erase(place);
    return command;
}

bool ClientCommandsQueue::isAnswerAwaited() const {
    return !std::ranges::all_of(_sentCommands, &ClientCommand::isOptional);
}

std::shared_ptr<ClientCommand> ClientCommandsQueue::findMissed(int64_t sentUntil) const {
    const auto missed = std::ranges::find_if(_sentCommands, [sentUntil](const auto& command) {
        return !command->endsWithLine() && !command->isOptional && command->sentAt <= sentUntil;
    });
    return missed == _sentCommands.end() ? nullptr : *missed;
}

void ClientCommandsQueue::handleLineLost() {
    std::erase_if(_sentCommands, [](const auto& command) { return command->endsWithLine(); });
}

size_t ClientCommandsQueue::repeatSent() {
    auto repeated = std::exchange(_sentCommands, {});
    const auto refreshing = std::ranges::stable_partition(repeated, std::logical_not(), &ClientCommand::isRefreshing);
    for (const auto& command : refreshing) {
        command->askAnew();
        pushCommand(command);
    }
    repeated.erase(refreshing.begin(), refreshing.end());
    // They were out already, and nothing that was wished later may overtake them.
    _urgentCommandsQueue.insert(_urgentCommandsQueue.begin(), repeated.begin(), repeated.end());
    return repeated.size();
}

void ClientCommandsQueue::destroyCommands() {
    _urgentCommandsQueue.clear();
    _notUrgentCommandsQueue.clear();
    _sentCommands.clear();
}

} // namespace game::connection
