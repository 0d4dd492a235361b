#pragma once

#include "display/Geometry.h"
#include "game/combat/speech/PointMessageView.h"

#include <deque>
#include <functional>
#include <map>

namespace game::combat {

/// A layer above the duel on which each point shows one message at a time; the others wait, the oldest first.
class PointMessagesLayer : public toolkit::SmartDisplayObjectContainer {
protected:
    using Factory = std::function<std::shared_ptr<PointMessageView>()>;
    /// Where a message stands: its middle or its lower edge on the point, or its upper one.
    enum class Stands { ON, ABOVE, BELOW };

    PointMessagesLayer() = default;

    void addMessage(const std::string& pointName, Factory factory);
    /// The one that is shown goes, and none follows.
    void clearMessages(const std::string& pointName);

    virtual Stands place(const std::string& pointName) const = 0;

private:
    struct Messages {
        std::deque<Factory> waiting;
        std::shared_ptr<PointMessageView> shown;
    };

    void show(const std::string& pointName, const Factory& factory);
    void handleClosed(const std::string& pointName);

    std::map<std::string, Messages> _messagesByPoint;
};

} // namespace game::combat
