#include "game/connection/ProtoModuleEventsManager.h"

#include "corelib/Logger.h"
#include "game/connection/ConnectionConsts.h"
#include "platform/Error.h"
#include "platform/Guard.h"
#include "proto/Codec.h"
#include "proto/Names.h"
#include "proto/system.pb.h"

#include <algorithm>

namespace game::connection {

namespace {

using corelib::Logger;

template <class Handler>
void addOnce(std::vector<Handler>& handlers, Handler handler) {
    std::erase_if(handlers, [](const Handler& known) { return !known.isAlive(); });
    if (std::find(handlers.begin(), handlers.end(), handler) == handlers.end())
        handlers.push_back(std::move(handler));
}

// The one event whose body is no message: a bare code of 16 bits.
bool tryDecodeByHand(std::string_view body, Message& message) {
    auto* closed = dynamic_cast<proto::system::ConnectionClosedEvent*>(&message);
    if (closed && body.size() >= 2)
        closed->set_disconnect_code(int16_t(uint8_t(body[0]) | uint8_t(body[1]) << 8));
    return closed;
}

} // namespace

void ProtoModuleEventsManager::addAllEventsHandler(AllEventsCallback handler) {
    addOnce(_allEventsHandlers, std::move(handler));
}

void ProtoModuleEventsManager::addEventHandler(int eventId, EventCallback handler) {
    addOnce(_eventHandlers[eventId], std::move(handler));
}

void ProtoModuleEventsManager::processAndDeliverEvent(int eventId, std::string_view body) {
    const auto message = decode(eventId, body);
    // Handlers come and go while they run: those who were there at the start are called, if they still live.
    for (const auto& handler : std::vector(_allEventsHandlers))
        platform::Guard::run([&] { handler(eventId, message.get()); });
    if (message)
        for (const auto& handler : std::vector(_eventHandlers[eventId]))
            platform::Guard::run([&] { handler(*message); });
}

std::unique_ptr<Message> ProtoModuleEventsManager::decode(int eventId, std::string_view body) const {
    const std::string name = proto::Names::event(_moduleId, eventId);
    if (name.empty())
        return nullptr;
    auto message = proto::Names::newEvent(_moduleId, eventId);
    if (!message) {
        Logger::logWarning(
            ConnectionConsts::TAG_EVENT, proto::Names::eventClass(_moduleId, eventId) + " is non defined!");
        return nullptr;
    }
    if (!tryDecodeByHand(body, *message)) {
        const std::string error = proto::Codec::decode(body, *message);
        if (!error.empty())
            throw platform::Error(error);
    }
    Logger::logInfo(ConnectionConsts::TAG_EVENT, name + "\nmessage: " + proto::Codec::toText(*message) + "\n");
    return message;
}

} // namespace game::connection
