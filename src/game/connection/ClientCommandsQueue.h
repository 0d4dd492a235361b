#pragma once

#include "game/connection/ClientCommand.h"

#include <deque>

namespace game::connection {

/// Commands that wait for their turn: the urgent ones first, each kind in the order of coming.
class ClientCommandsQueue {
public:
    /// Longer than this something is wrong; nothing is dropped all the same.
    static constexpr size_t MAX_QUEUE_LEN = 2000;

    void pushCommand(std::shared_ptr<ClientCommand> command);
    /// They were out already: nothing overtakes them.
    void putBack(const std::vector<std::shared_ptr<ClientCommand>>& commands);
    /// Null when nothing waits.
    std::shared_ptr<ClientCommand> getNextCommand();
    bool empty() const { return _urgentCommandsQueue.empty() && _notUrgentCommandsQueue.empty(); }
    void destroyCommands();

private:
    std::deque<std::shared_ptr<ClientCommand>> _urgentCommandsQueue;
    std::deque<std::shared_ptr<ClientCommand>> _notUrgentCommandsQueue;
};

} // namespace game::connection
