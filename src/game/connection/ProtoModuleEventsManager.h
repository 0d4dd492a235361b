#pragma once

#include "platform/Callback.h"

#include <map>
#include <memory>
#include <string_view>
#include <vector>

namespace google::protobuf {
class Message;
}

namespace game::connection {

using google::protobuf::Message;

/// Handlers name the event's own class: `void handleNewSkin(const proto::main::NewSkinEvent& event)`.
using EventCallback = platform::Callback<void(Message& event)>;
/// Null when the event has no message, or one that we don't know.
using AllEventsCallback = platform::Callback<void(int eventId, Message* message)>;

/// Hands the events of one module to those who listen. Handlers stay until they are removed or their owner ends.
class ProtoModuleEventsManager {
public:
    explicit ProtoModuleEventsManager(int moduleId) : _moduleId(moduleId) {}

    /// They run before the handlers of one event.
    void addAllEventsHandler(AllEventsCallback handler);
    void removeAllEventsHandler(const AllEventsCallback& handler) { std::erase(_allEventsHandlers, handler); }
    void addEventHandler(int eventId, EventCallback handler);
    void removeEventHandler(int eventId, const EventCallback& handler) { std::erase(_eventHandlers[eventId], handler); }

    void processAndDeliverEvent(int eventId, std::string_view body);

private:
    std::unique_ptr<Message> decode(int eventId, std::string_view body) const;

    int _moduleId;
    std::vector<AllEventsCallback> _allEventsHandlers;
    std::map<int, std::vector<EventCallback>> _eventHandlers;
};

} // namespace game::connection
