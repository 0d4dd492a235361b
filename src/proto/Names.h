#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace google::protobuf {
class Descriptor;
class EnumDescriptor;
class Message;
} // namespace google::protobuf

namespace proto {

/// What the numbers of the protocol are called: in logs, in reports, and to find the message of an event.
class Names {
public:
    /// "GET_BALANCE" gives "GetBalance".
    static std::string camelCase(std::string_view constant);
    /// The camel form of the constant with this value, or "unknown".
    static std::string constant(const google::protobuf::EnumDescriptor* values, int value);

    /// "unknown" for a module without commands, empty for a command that the module does not have.
    static std::string command(int moduleId, int commandId);
    /// Of any message of the module.
    static int moduleOf(const google::protobuf::Descriptor* message);
    /// By the message that holds the command's request, answer and errors: `openContainer` belongs to OPEN_CONTAINER.
    static int commandOf(const google::protobuf::Descriptor* message);
    /// Empty when the module has no such event.
    static std::string event(int moduleId, int eventId);
    static bool hasEvents(int moduleId);
    /// "proto.main.BalanceChangedEvent"
    static std::string eventClass(int moduleId, int eventId);
    /// A new message for the event's body; null when the event has none.
    static std::unique_ptr<google::protobuf::Message> newEvent(int moduleId, int eventId);
};

} // namespace proto
