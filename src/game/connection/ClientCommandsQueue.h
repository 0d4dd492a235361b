#pragma once

#include "game/connection/ClientCommand.h"

#include <deque>

namespace game::connection {

/// Holds each command from the wish to its answer. The urgent ones go out first, otherwise all in the order of coming.
class ClientCommandsQueue {
public:
    /// Longer than this something is wrong; nothing is dropped all the same.
    static constexpr size_t MAX_QUEUE_LEN = 2000;

    void pushCommand(std::shared_ptr<ClientCommand> command);
    /// Of those that are yet to go out.
    bool hasNext() const { return !_urgentCommandsQueue.empty() || !_notUrgentCommandsQueue.empty(); }
    std::shared_ptr<ClientCommand> getNextCommand();

    void addSent(std::shared_ptr<ClientCommand> command) { _sentCommands.push_back(std::move(command)); }
    /// Null when none with this number waits for its answer.
    std::shared_ptr<ClientCommand> takeSent(uint32_t number);
    /// The optional ones keep nobody waiting.
    bool isAnswerAwaited() const;
    /// The first that has been out since then and must be answered; null when there is none.
    std::shared_ptr<ClientCommand> findMissed(int64_t sentUntil) const;
    void handleLineLost();
    /// On the next line all that is out waits for its turn again, the wishes first: answers how many they are.
    size_t repeatSent();
    void destroyCommands();

private:
    std::deque<std::shared_ptr<ClientCommand>> _urgentCommandsQueue;
    std::deque<std::shared_ptr<ClientCommand>> _notUrgentCommandsQueue;
    std::vector<std::shared_ptr<ClientCommand>> _sentCommands;
};

} // namespace game::connection
