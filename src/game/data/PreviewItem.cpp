#include "game/data/PreviewItem.h"

#include "platform/Numbers.h"
#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"

namespace game::data {

namespace {

using ArtSkills = proto::items::ArtSkills;
using google::protobuf::RepeatedField;

void addModifiers(proto::common::ArtifactInfoFull& item, const proto::common::ModsList& modifiers) {
    proto::Amounts::add(*item.mutable_user_absolute_modifiers(), modifiers.mods());
    proto::Amounts::add(*item.mutable_user_relative_modifiers(), modifiers.relative_mods());
}

void addModifierGroups(proto::common::ArtifactInfoFull& item, const proto::main::dictionaryData::ItemArtikul& artikul,
    const proto::Dictionary& dictionary) {
    for (const int groupId : artikul.mod_groups()) {
        const auto group = dictionary.itemModifierGroups.find(groupId);
        const auto modifier = group ? dictionary.itemModifiers.find(group->mod_id()) : nullptr;
        if (!modifier)
            continue;
        item.add_modifiers(modifier->mod_id());
        proto::Amounts::add(*item.mutable_art_skills(), modifier->art_skills());
        addModifiers(item, modifier->user_skills());
    }
}

void scale(RepeatedField<int32_t>& modifiers, double factor) {
    for (int32_t& modifier : modifiers)
        modifier = platform::roundHalfUp(modifier * factor);
}

} // namespace

proto::common::ArtifactInfoFull PreviewItem::make(
    const proto::Dictionary& dictionary, int artikulId, double globalScaler) {
    proto::common::ArtifactInfoFull item;
    item.set_artikul_id(artikulId);
    const auto artikul = dictionary.itemArtikuls.find(artikulId);
    if (!artikul)
        return item;

    proto::Amounts::add(*item.mutable_art_skills(), artikul->art_skills());
    addModifiers(item, artikul->user_skills());
    addModifierGroups(item, *artikul, dictionary);
    const int held = proto::Amounts::at(item.art_skills(), ArtSkills::AS_CURR_DURAB);
    proto::Amounts::add(*item.mutable_art_skills(), ArtSkills::AS_CURR_DURAB, -held); // Nobody has any.

    const int qualityId = proto::Amounts::at(item.art_skills(), ArtSkills::AS_QUALITY);
    const auto quality = dictionary.itemQualities.find(qualityId == 0 ? dictionary.itemQualityMinValue : qualityId);
    // Without a factor of its own a definition gives nothing: the product is no number then, and that counts as 0.
    const double factor =
        quality ? double(quality->budget_multiplier()) * artikul->budget_multiplier() * globalScaler : 0;
    scale(*item.mutable_user_absolute_modifiers(), factor);
    scale(*item.mutable_user_relative_modifiers(), factor);
    return item;
}

proto::common::ArtifactInfoFull PreviewItem::makeWithLevel(
    const proto::Dictionary& dictionary, int artikulId, int level, double globalScaler) {
    auto item = make(dictionary, artikulId, globalScaler);
    item.set_level(level);
    const auto artikul = dictionary.itemArtikuls.find(artikulId);
    for (int next = 2; artikul && next <= level; ++next) {
        const auto& levels = artikul->artikul_levels();
        const auto found = std::ranges::find_if(levels, [&](const auto& each) { return each.level() == next; });
        if (found == levels.end())
            break;
        addModifiers(item, found->add_user_skills());
    }
    return item;
}

} // namespace game::data
