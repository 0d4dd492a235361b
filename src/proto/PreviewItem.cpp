#include "proto/PreviewItem.h"

#include "platform/Numbers.h"
#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary_records.pb.h"
#include "proto/items.pb.h"

namespace proto {

namespace {

using ArtSkills = items::ArtSkills;
using google::protobuf::RepeatedField;

void addModifiers(common::ArtifactInfoFull& item, const common::ModsList& modifiers) {
    Amounts::add(*item.mutable_user_absolute_modifiers(), modifiers.mods());
    Amounts::add(*item.mutable_user_relative_modifiers(), modifiers.relative_mods());
}

void addModifierGroups(common::ArtifactInfoFull& item, const main::dictionaryData::ItemArtikul& artikul,
                       const Dictionary& dictionary) {
    for (const int groupId : artikul.mod_groups()) {
        const auto group = dictionary.itemModifierGroups.find(groupId);
        const auto modifier = group ? dictionary.itemModifiers.find(group->mod_id()) : nullptr;
        if (!modifier)
            continue;
        item.add_modifiers(modifier->mod_id());
        Amounts::add(*item.mutable_art_skills(), modifier->art_skills());
        addModifiers(item, modifier->user_skills());
    }
}

void scale(RepeatedField<int32_t>& modifiers, double factor) {
    for (int32_t& modifier : modifiers)
        modifier = platform::roundHalfUp(modifier * factor);
}

} // namespace

common::ArtifactInfoFull PreviewItem::make(const Dictionary& dictionary, int artikulId, double globalScaler) {
    common::ArtifactInfoFull item;
    item.set_artikul_id(artikulId);
    const auto artikul = dictionary.itemArtikuls.find(artikulId);
    if (!artikul)
        return item;

    Amounts::add(*item.mutable_art_skills(), artikul->art_skills());
    addModifiers(item, artikul->user_skills());
    addModifierGroups(item, *artikul, dictionary);
    const int held = Amounts::at(item.art_skills(), ArtSkills::AS_CURR_DURAB);
    Amounts::add(*item.mutable_art_skills(), ArtSkills::AS_CURR_DURAB, -held); // Nobody has any.

    const int qualityId = Amounts::at(item.art_skills(), ArtSkills::AS_QUALITY);
    const auto quality = dictionary.itemQualities.find(qualityId == 0 ? dictionary.itemQualityMinValue : qualityId);
    // Without a factor of its own a definition gives nothing: the product is no number then, and that counts as 0.
    const double factor =
        quality ? double(quality->budget_multiplier()) * artikul->budget_multiplier() * globalScaler : 0;
    scale(*item.mutable_user_absolute_modifiers(), factor);
    scale(*item.mutable_user_relative_modifiers(), factor);
    return item;
}

common::ArtifactInfoFull PreviewItem::makeWithLevel(const Dictionary& dictionary, int artikulId, int level,
                                                    double globalScaler) {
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

} // namespace proto
