#include "tests/game/combat/model/WildEvents.h"

#include "proto/Names.h"
#include "proto/combat.pb.h"

#include <limits>

namespace tests {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using proto::combat::EventIds;

namespace {

constexpr int KINDS[] = {EventIds::PLAYERS_ARE_READY, EventIds::TURN_DONE, EventIds::TURN_DONE, EventIds::SPELL_CASTED,
    EventIds::SPELL_CASTED, EventIds::DEBUG_SPEECH, EventIds::COMBAT_PHASE, EventIds::COMBAT_PHASE,
    EventIds::PVP_OPPONENT_FOUND, EventIds::PVP_REQUEST_DISCARDED, EventIds::PVP_REQUEST_TIMEDOUT,
    EventIds::OPPONENT_EXPRESSES_EMOTION};
constexpr const char* SPEECHES[] = {
    R"({"view":"bubble","elements":[{"type":"text","key":"a"},7,null],"params":{"time":-5,"target":"meC"}})",
    R"({"view":"delta","elements":[{"type":"image","key":7}],"params":{"target":7,"wait_effect":1}})",
    R"({"view":"bubble","elements":{"type":"text"},"params":[]})",
    "{",
};

} // namespace

WildEvents::Event WildEvents::next() {
    const int id = KINDS[below(std::size(KINDS))];
    auto message = proto::Names::newEvent(proto::combat::ModId::MODULE_ID, id);
    fill(*message);
    return {id, std::move(message)};
}

void WildEvents::fill(Message& message) {
    const auto& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const auto& field = *type.field(i);
        const int count = field.is_repeated() ? below(4) : field.is_required() || below(2);
        for (int each = 0; each < count; ++each)
            addValue(message, field);
    }
}

void WildEvents::addValue(Message& message, const FieldDescriptor& field) {
    const auto& access = *message.GetReflection();
    const bool isRepeated = field.is_repeated();
    const auto set = [&](auto add, auto replace, auto value) {
        isRepeated ? (access.*add)(&message, &field, value) : (access.*replace)(&message, &field, value);
    };
    using Access = google::protobuf::Reflection;
    switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
        return set(&Access::AddInt32, &Access::SetInt32, numberFor(field.name()));
    case FieldDescriptor::CPPTYPE_UINT32:
        return set(&Access::AddUInt32, &Access::SetUInt32, uint32_t(numberFor(field.name())));
    case FieldDescriptor::CPPTYPE_BOOL:
        return set(&Access::AddBool, &Access::SetBool, below(2) == 0);
    case FieldDescriptor::CPPTYPE_STRING:
        return set(&Access::AddString, &Access::SetString, std::string(SPEECHES[below(std::size(SPEECHES))]));
    case FieldDescriptor::CPPTYPE_MESSAGE:
        return fill(isRepeated ? *access.AddMessage(&message, &field) : *access.MutableMessage(&message, &field));
    default:
        break; // Nothing of a duel is told in other types.
    }
}

int WildEvents::numberFor(const std::string& name) {
    constexpr int BEYOND_MEASURE[] = {7, -3, 99, std::numeric_limits<int>::max(), std::numeric_limits<int>::min()};
    if (below(12) == 0)
        return BEYOND_MEASURE[below(std::size(BEYOND_MEASURE))];
    if (name.ends_with("user_id") || name == "owner_id" || name == "caster_id")
        return _userIds[size_t(below(int(_userIds.size())))];
    if (name == "spell_id" || name == "effect_id") {
        const int spellId = 10 * (1 + below(6)) + 1 + below(6); // Each class of avatars has six.
        return name == "spell_id" ? spellId : 10 * spellId;
    }
    return below(name == "x" || name == "y" || name == "cell_id" ? 6 : 4);
}

} // namespace tests
