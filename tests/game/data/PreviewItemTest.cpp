#include "game/data/PreviewItem.h"

#include "proto/items.pb.h"
#include "tests/proto/DictionaryContent.h"

#include <gmock/gmock.h>

using game::data::PreviewItem;
using testing::ElementsAre;
using tests::Content;

TEST(PreviewItem, isMadeOfDefinitionModifiersQualityAndLevels) {
    Content content;
    content->add_item_qualities()->set_quality_id(1);
    content->mutable_item_qualities(0)->set_budget_multiplier(1.5f);
    auto& artikul = *content->add_item_artikuls();
    artikul.set_artikul_id(8);
    artikul.set_budget_multiplier(1);
    for (const int value : {10, 0, -5})
        artikul.mutable_user_skills()->add_mods(value);
    for (int skill = 1; skill <= 5; ++skill)
        artikul.add_art_skills(skill);
    artikul.add_mod_groups(4);
    content->add_item_modifier_groups()->set_group_id(4);
    content->mutable_item_modifier_groups(0)->set_mod_id(40);
    content->add_item_modifiers()->set_mod_id(40);
    content->mutable_item_modifiers(0)->mutable_user_skills()->add_mods(2);
    for (const int level : {2, 4}) {
        auto& next = *artikul.add_artikul_levels();
        next.set_level(level);
        next.mutable_add_user_skills()->add_mods(100);
    }
    const auto dictionary = content.read().dictionary;

    const auto item = PreviewItem::make(*dictionary, 8, 1);
    EXPECT_THAT(item.user_absolute_modifiers(), ElementsAre(18, 0, -7)) << "halves go upward";
    EXPECT_THAT(item.art_skills(), ElementsAre(1, 2, 3, 4, 0)) << "nobody has any";
    EXPECT_THAT(item.modifiers(), ElementsAre(40));

    const auto grown = PreviewItem::makeWithLevel(*dictionary, 8, 4, 1);
    EXPECT_THAT(grown.user_absolute_modifiers(), ElementsAre(118, 0, -7)) << "level 3 is missing";
    EXPECT_EQ(grown.level(), 4);

    artikul.clear_budget_multiplier();
    const auto plain = PreviewItem::make(*content.read().dictionary, 8, 1);
    EXPECT_THAT(plain.user_absolute_modifiers(), ElementsAre(0, 0, 0)) << "without a factor nothing is given";
}
