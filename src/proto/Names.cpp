#include "proto/Names.h"

#include "proto/auth.pb.h"
#include "proto/combat.pb.h"
#include "proto/daily.pb.h"
#include "proto/events.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "proto/rating.pb.h"
#include "proto/services.pb.h"
#include "proto/shop.pb.h"
#include "proto/system.pb.h"
#include "proto/tournaments.pb.h"

#include <google/protobuf/descriptor.h>

#include <algorithm>
#include <map>
#include <stdexcept>

namespace proto {

namespace {

using google::protobuf::EnumDescriptor;

struct Module {
    std::string package;
    const EnumDescriptor* commands;
    const EnumDescriptor* events;
};

const std::map<int, Module>& modules() {
    // Named here one by one, so that the linker keeps the messages that are found by name only.
    static const std::map<int, Module> all{
        {system::ModId::MODULE_ID, {"proto.system", nullptr, system::EventIds::Value_descriptor()}},
        {auth::ModId::MODULE_ID,
            {"proto.auth", auth::CommandIds::Value_descriptor(), auth::EventIds::Value_descriptor()}},
        {main::ModId::MODULE_ID,
            {"proto.main", main::CommandIds::Value_descriptor(), main::EventIds::Value_descriptor()}},
        {combat::ModId::MODULE_ID,
            {"proto.combat", combat::CommandIds::Value_descriptor(), combat::EventIds::Value_descriptor()}},
        {items::ModId::MODULE_ID,
            {"proto.items", items::CommandIds::Value_descriptor(), items::EventIds::Value_descriptor()}},
        {events::ModId::MODULE_ID,
            {"proto.events", events::CommandIds::Value_descriptor(), events::EventIds::Value_descriptor()}},
        {daily::ModId::MODULE_ID,
            {"proto.daily", daily::CommandIds::Value_descriptor(), daily::EventIds::Value_descriptor()}},
        {services::ModId::MODULE_ID,
            {"proto.services", services::CommandIds::Value_descriptor(), services::EventIds::Value_descriptor()}},
        {tournaments::ModId::MODULE_ID, {"proto.tournaments", tournaments::CommandIds::Value_descriptor(), nullptr}},
        {rating::ModId::MODULE_ID,
            {"proto.rating", rating::CommandIds::Value_descriptor(), rating::EventIds::Value_descriptor()}},
        {shop::ModId::MODULE_ID, {"proto.shop", shop::CommandIds::Value_descriptor(), nullptr}},
    };
    return all;
}

const Module* find(int moduleId) {
    const auto found = modules().find(moduleId);
    return found == modules().end() ? nullptr : &found->second;
}

std::string nameOf(const EnumDescriptor* values, int value) {
    const auto* constant = values ? values->FindValueByNumber(value) : nullptr;
    return constant ? Names::camelCase(constant->name()) : "";
}

} // namespace

std::string Names::camelCase(std::string_view constant) {
    std::string name;
    bool isFirst = true;
    for (const char c : constant) {
        if (c != '_')
            name += isFirst ? c : char(std::tolower(static_cast<unsigned char>(c)));
        isFirst = c == '_';
    }
    return name;
}

std::string Names::constant(const EnumDescriptor* values, int value) {
    const std::string name = nameOf(values, value);
    return name.empty() ? "unknown" : name;
}

std::string Names::command(int moduleId, int commandId) {
    const auto* module = find(moduleId);
    return constant(module ? module->commands : nullptr, commandId);
}

int Names::moduleOf(const google::protobuf::Descriptor* message) {
    const auto found = std::ranges::find(
        modules(), message->file()->package(), [](const auto& module) { return module.second.package; });
    if (found == modules().end())
        throw std::logic_error(message->full_name() + " belongs to no module");
    return found->first;
}

int Names::commandOf(const google::protobuf::Descriptor* message) {
    // Two constants are spelled otherwise than the messages of their commands.
    if (message == main::getTriggerValues::descriptor())
        return main::CommandIds::GET_TRIGGERS_VALUES;
    if (message == items::equipElixirToBelt::descriptor())
        return items::CommandIds::EQUIP_EXLIXIR_TO_BELT;
    const auto* commands = modules().at(moduleOf(message)).commands;
    for (int i = 0; commands && i < commands->value_count(); ++i) {
        std::string name = camelCase(commands->value(i)->name());
        name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
        if (name == message->name())
            return commands->value(i)->number();
    }
    throw std::logic_error("No command is called like " + message->full_name());
}

std::string Names::event(int moduleId, int eventId) {
    const auto* module = find(moduleId);
    return module ? nameOf(module->events, eventId) : "";
}

bool Names::hasEvents(int moduleId) {
    const auto* module = find(moduleId);
    return module && module->events;
}

std::string Names::eventClass(int moduleId, int eventId) {
    const std::string name = event(moduleId, eventId);
    return name.empty() ? "" : find(moduleId)->package + "." + name + "Event";
}

std::unique_ptr<google::protobuf::Message> Names::newEvent(int moduleId, int eventId) {
    const std::string name = eventClass(moduleId, eventId);
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(name);
    if (!type)
        return nullptr;
    const auto* prototype = google::protobuf::MessageFactory::generated_factory()->GetPrototype(type);
    return std::unique_ptr<google::protobuf::Message>(prototype->New());
}

} // namespace proto
