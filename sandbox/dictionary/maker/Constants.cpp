#include "sandbox/dictionary/maker/Constants.h"

#include "proto/combat.pb.h"
#include "proto/common.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"

#include <map>
#include <string>

namespace sandbox::dictionary {

using google::protobuf::EnumDescriptor;
using google::protobuf::FieldDescriptor;
namespace records = proto::main::dictionaryData;

namespace {

std::optional<int> find(const EnumDescriptor* values, std::string_view name) {
    const auto* value = values->FindValueByName(std::string(name));
    return value ? std::optional(value->number()) : std::nullopt;
}

} // namespace

std::optional<int> Constants::valueOf(const FieldDescriptor& field, std::string_view name) {
    static const auto* userSkills = proto::combat::UserSkills::Value_descriptor();
    static const std::map<std::string, const EnumDescriptor*> enumerations{
        {"proto.common.Reward.reward_id", proto::common::reward::Id::Value_descriptor()},
        {"proto.common.SkillPrice.skill_id", userSkills},
        {"proto.common.SkillBound.skill_id", userSkills},
        {"proto.main.dictionaryData.PowerFormula.calc_userskill_id", userSkills},
        {"proto.main.dictionaryData.Resource.resource_id", proto::common::Resources::Value_descriptor()},
        {"proto.main.dictionaryData.ItemArtikul.type_id", proto::items::ItemTypes::Value_descriptor()},
        {"proto.main.dictionaryData.ItemType.type_id", proto::items::ItemTypes::Value_descriptor()},
        {"proto.main.dictionaryData.ItemArtikul.flags", records::itemArtikul::Flags::Value_descriptor()},
        {"proto.main.dictionaryData.Spell.flags", records::spell::Flags::Value_descriptor()},
        {"proto.main.dictionaryData.Spell.type_id", proto::main::SpellType::Value_descriptor()},
        {"proto.main.dictionaryData.SpellType.type_id", proto::main::SpellType::Value_descriptor()},
        {"proto.main.dictionaryData.ModifyingEffect.flags", records::modifyingEffect::Flags::Value_descriptor()},
        {"proto.main.dictionaryData.FieldEffect.flags", records::fieldEffect::Flags::Value_descriptor()},
    };
    const auto found = enumerations.find(field.full_name());
    return found == enumerations.end() ? std::nullopt : find(found->second, name);
}

std::optional<int> Constants::placeOf(std::string_view name) {
    static const EnumDescriptor* const lists[] = {
        proto::common::Resources::Value_descriptor(),
        proto::combat::UserSkills::Value_descriptor(),
        proto::combat::SpellSkills::Value_descriptor(),
        proto::combat::EffectSkills::Value_descriptor(),
        proto::items::ArtSkills::Value_descriptor(),
    };
    for (const auto* list : lists) {
        if (const auto place = find(list, name))
            return place;
    }
    return std::nullopt;
}

} // namespace sandbox::dictionary
