#pragma once

#include "display/Geometry.h"
#include "game/combat/speech/PointMessageView.h"

#include <deque>
#include <functional>
#include <map>
#include <optional>

namespace game::combat {

/// A layer above the duel on which each point shows one message at a time; the others wait, the oldest first.
class PointMessagesLayer : public toolkit::SmartDisplayObjectContainer {
public:
    /// What both show at one point stands one above the other, the later one on top.
    static void shareRoom(
        const std::shared_ptr<PointMessagesLayer>& one, const std::shared_ptr<PointMessagesLayer>& other);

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
    double topFor(const std::string& pointName, int height) const;
    void handleClosed(const std::string& pointName);
    /// Of what stands at the point already.
    std::optional<double> topAt(const std::string& pointName) const;

    std::map<std::string, Messages> _messagesByPoint;
    std::weak_ptr<PointMessagesLayer> _neighbour; ///< It lies in the same place.
};

} // namespace game::combat
