#include "proto/Dictionary.h"

#include "tests/proto/DictionaryContent.h"

#include <gmock/gmock.h>

using namespace proto;
using tests::Content;
using namespace proto::main::dictionaryData;
using testing::ElementsAre;

namespace {

template <class Record, class Value>
std::vector<int> valuesOf(const RecordList<Record>& records, Value (Record::*value)() const) {
    std::vector<int> values;
    for (const auto& record : records)
        values.push_back(int((*record.*value)()));
    return values;
}

} // namespace

TEST(Dictionary, refusesFilesThatTheGameCouldNotUse) {
    EXPECT_EQ(Dictionary::read("no zlib").error, "Not a zlib stream, or too large");
    EXPECT_EQ(Dictionary::read(platform::deflateZlib("")).error, "There is no parameter auth.nick_regexp");
    EXPECT_EQ(Dictionary::read(platform::deflateZlib("\x0a\x04\x08\x01\x08\x02")).error,
        "Bad data format: Cell.cellId cannot be set twice.");

    Content offerWithoutId;
    offerWithoutId->add_payment_options();
    EXPECT_EQ(offerWithoutId.read().error, "An offer has no billing option");

    Content cultWithoutCards;
    cultWithoutCards->add_cults()->set_artikul_group_id(7);
    EXPECT_EQ(cultWithoutCards.read().error, "Cult 0 has no artikul group");
    EXPECT_EQ(cultWithoutCards.read().dictionary, nullptr);
}

TEST(Dictionary, cutsTheNickRuleOutOfItsPattern) {
    const auto dictionary = Content().read().dictionary;
    EXPECT_EQ(dictionary->enterNickRestrict, "a-z0-9_");
    EXPECT_EQ(dictionary->enterNickMinChars, 3u);
    EXPECT_EQ(dictionary->enterNickMaxChars, 16u);
    EXPECT_EQ(dictionary->itemQualityMinValue, std::numeric_limits<int>::max()) << "there are no qualities";
}

TEST(Dictionary, decidesBetweenRecordsWithOneKey) {
    Content content;
    content.addText("title", "first");
    content.addText("title", "second");
    const auto addArt = [](Art& art, const char* picture) {
        art.set_name("coin");
        art.set_picture(picture);
    };
    addArt(*content->add_arts(), "of the language");
    addArt(*content->add_arts_unlocalized(), "of all languages");
    for (const char* title : {"first", "last"}) {
        auto& spell = *content->add_spells();
        spell.set_spell_id(4);
        spell.set_type_id(1);
        spell.set_cult_id(3);
        spell.set_title(title);
    }
    const auto setOption = [](BillingOption& option, const char* title) {
        option.set_option_id(9);
        option.set_title(title);
    };
    setOption(*content->add_payment_options()->mutable_billing_option(), "payment");
    setOption(*content->add_interval_reward_options()->mutable_billing_option(), "subscription");

    const auto dictionary = content.read().dictionary;
    EXPECT_EQ(dictionary->texts.find("title")->text(), "first");
    EXPECT_EQ(dictionary->arts.find("coin")->picture(), "of all languages");
    EXPECT_EQ(dictionary->spells.find(4)->title(), "last") << "of spells the last counts";
    EXPECT_EQ(dictionary->spellsByTypeAndCult.find({1, 3}).size(), 2u);
    EXPECT_EQ(dictionary->billingOptions.find(9)->title(), "subscription");
    EXPECT_EQ(dictionary->paymentOptions.find(9)->billing_option().title(), "payment");
}

TEST(Dictionary, sortsAndGroups) {
    Content content;
    for (const unsigned threshold : {0u, 1500u, 300u}) {
        auto& rank = *content->add_rating_ranks();
        rank.set_rank(threshold + 1);
        rank.set_threshold(threshold);
    }
    for (const int id : {3, 1, 2})
        content->add_emotions()->set_emotion_id(id);
    for (const int level : {1, 2, 3}) {
        auto& rune = *content->add_rune_levels();
        rune.set_rule_id(5);
        rune.set_level(level);
    }
    for (const int order : {2, 1}) {
        auto& hint = *content->add_pve_hints();
        hint.set_combat_id(10);
        hint.set_turn_number(300); // More than fits into eight bits.
        hint.set_sort_order(order);
    }
    const auto dictionary = content.read().dictionary;
    EXPECT_THAT(valuesOf(dictionary->ratingRanksList, &RatingRank::threshold), ElementsAre(1500, 300, 0));
    EXPECT_THAT(valuesOf(dictionary->emotions.all(), &Emotion::emotion_id), ElementsAre(1, 2, 3));
    EXPECT_THAT(valuesOf(dictionary->runeLevelsByRule.find(5), &RuneLevel::level), ElementsAre(3, 2, 1));
    EXPECT_THAT(valuesOf(dictionary->pveHintsByCombatAndTurn.find({10, 300}), &PveHint::sort_order), ElementsAre(1, 2));
    EXPECT_TRUE(dictionary->pveHintsByCombatAndTurn.find({11, 44}).empty());
}

TEST(Dictionary, knowsTheLooksOfACult) {
    Content content;
    const auto addAvatar = [&](int id, std::optional<int> cult, std::optional<int> gender) {
        auto& avatar = *content->add_avatars();
        avatar.set_avatar_id(id);
        if (cult)
            avatar.set_cult_id(*cult);
        if (gender)
            avatar.set_gender(*gender);
    };
    addAvatar(1, 3, {});
    addAvatar(2, 3, 2);
    addAvatar(3, {}, 1);
    addAvatar(4, 4, 0);
    const auto dictionary = content.read().dictionary;
    EXPECT_EQ(dictionary->avatarsByCult.find(3)->avatar_id(), 1);
    EXPECT_THAT(valuesOf(dictionary->skinsByCult.find(3), &Avatar::avatar_id), ElementsAre(2));
    EXPECT_THAT(valuesOf(dictionary->skinsByCult.find(4), &Avatar::avatar_id), ElementsAre(4));
    EXPECT_EQ(dictionary->avatarsByCultAndGender.find({3, 2})->avatar_id(), 2);
}

TEST(Dictionary, keepsWhatTheNextFileLacksAndLetsGoOfTheRest) {
    Content first;
    first.addText("old", "old text");
    first.addText("both", "first");
    first->add_pve_combats()->set_combat_id(7);
    first->add_medals()->set_medal_id(1);
    const auto before = first.read().dictionary;
    const auto held = before->pveCombats.find(7);

    Content second;
    second.addText("both", "second");
    second->add_medals()->set_medal_id(2);
    auto after = second.read(before).dictionary;
    EXPECT_EQ(after->texts.find("old")->text(), "old text");
    EXPECT_EQ(after->texts.find("both")->text(), "second");
    EXPECT_THAT(valuesOf(after->medals.all(), &Medal::medal_id), ElementsAre(1, 2));
    EXPECT_EQ(after->pveCombats.find(7), nullptr) << "the campaign is always the new file's";
    EXPECT_EQ(before->texts.find("both")->text(), "first") << "the old one does not change";

    after = second.read(after).dictionary;
    EXPECT_EQ(after->texts.find("old")->text(), "old text") << "carried on, not borrowed";
    EXPECT_EQ(held->combat_id(), 7) << "a record lives as long as its holder";
}
