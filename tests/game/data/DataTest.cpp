#include "game/data/EventsUtils.h"
#include "game/data/ItemsUtils.h"
#include "game/data/RewardsUtils.h"
#include "game/data/SkillsUtils.h"
#include "game/data/SpellsUtils.h"
#include "game/data/TimeUtils.h"
#include "game/data/UserNewsData.h"
#include "game/dictionary/DictionariesManager.h"
#include "platform/formats/Archive.h"
#include "proto/dictionary.pb.h"

#include <gmock/gmock.h>

using namespace game::data;
using game::dictionary::DictionariesManager;
using proto::common::RefundedReward;
using proto::common::Reward;
using testing::ElementsAre;

namespace {

enum Kinds { SWORD = 1, POTION = 2 };

/// A small world: a sword with two levels, a potion that can be stacked, some skills and an event.
class DataTest : public testing::Test {
protected:
    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};

    DataTest() {
        proto::main::DictionaryData data;
        const auto parameter = [&](const char* name, const char* value) {
            auto& added = *data.add_parameters();
            added.set_pname(name);
            added.set_pvalue(value);
        };
        parameter("auth.nick_regexp", "^[a-z0-9_]{3,16}$");
        parameter("items.global_budget_scaler", "1");
        for (const auto& [name, text] : std::map<std::string, std::string>{
                 {"interval.declensions.day", "day,days,days"}, {"interval.declensions.hour", "hour,hours,hours"},
                 {"interval.declensions.minute", "min,mins,mins"}, {"declensions.turns", "turn,turns,turns"}}) {
            auto& added = *data.add_texts();
            added.set_name(name);
            added.set_text(text);
        }
        for (const int quality : {1, 2, 5}) {
            auto& added = *data.add_item_qualities();
            added.set_quality_id(quality);
            added.set_budget_multiplier(1.5);
        }
        for (const int kind : {SWORD, POTION}) {
            auto& item = *data.add_item_artikuls();
            item.set_artikul_id(kind);
            item.set_title(kind == SWORD ? "Sword" : "Potion");
            item.set_flags(kind == POTION ? 32 : 0);
            item.set_type_id(kind == POTION ? 7 : 1);
            item.set_budget_multiplier(1);
            for (const int skill : {0, 0, 50, 0, 9, 0, 0, kind == SWORD ? 5 : 2})
                item.add_art_skills(skill);
            for (const int mod : {10, 0, -5})
                item.mutable_user_skills()->add_mods(mod);
        }
        for (const int level : {2, 4}) {
            auto& next = *data.mutable_item_artikuls(0)->add_artikul_levels();
            next.set_level(level);
            next.mutable_add_user_skills()->add_mods(level);
        }
        auto& skill = *data.add_user_skills();
        skill.set_skill_id(21);
        skill.set_title("Paralysis");
        skill.set_negative_delta_title("Waking");
        skill.set_is_visible(true);
        auto& type = *data.add_event_types();
        type.set_event_id(7);
        type.set_default_template_id(1);
        for (const int tag : {7, 1, 28})
            type.add_tag_sequence(tag);

        auto& cult = *data.add_cults();
        cult.set_cult_id(3);
        cult.set_artikul_group_id(9);
        auto& cards = *data.add_artikul_groups();
        cards.set_artikul_group_id(9);
        for (const int kind : {int(SWORD), int(POTION), 4711})
            cards.add_artikul_ids(kind);
        for (const auto& [id, order] : {std::pair(70, 2), std::pair(71, 1), std::pair(72, 0)}) {
            auto& spell = *data.add_spells();
            spell.set_spell_id(id);
            spell.set_sort_order(order);
            spell.set_cult_id(3);
            spell.set_type_id(1);
        }
        for (const int level : {1, 2})
            data.mutable_spells(0)->add_levels()->set_level(level);
        data.mutable_item_artikuls(0)->set_spell_id(70);
        data.mutable_item_artikuls(1)->set_spell_id(71);

        auto reading = proto::Dictionary::read(platform::deflateZlib(data.SerializePartialAsString()));
        EXPECT_EQ(reading.error, "");
        DictionariesManager::getInstance().setDictionary(reading.dictionary, "en");
    }

    static Reward reward(int kind, std::vector<int> params) {
        Reward made;
        made.set_reward_id(kind);
        made.mutable_params()->Add(params.begin(), params.end());
        return made;
    }
};

} // namespace

TEST_F(DataTest, itemsThatNobodyOwns) {
    const auto sword = ItemsUtils::generateItemDataFromArtikul(SWORD);
    EXPECT_EQ(sword->level(), 0);
    EXPECT_EQ(sword->currentDurab(), 0);
    EXPECT_EQ(sword->qualityId(), 5);
    EXPECT_EQ(sword->price().coins(), 50);
    EXPECT_THAT(sword->artifactInfo()->user_absolute_modifiers(), ElementsAre(15, 0, -7));
    EXPECT_TRUE(ItemsUtils::getNextLevel(*ItemsUtils::generateItemDataWithLevel(SWORD, 1)));
    EXPECT_FALSE(ItemsUtils::getNextLevel(*ItemsUtils::generateItemDataWithLevel(SWORD, 2)));

    const auto unknown = ItemsUtils::generateItemDataFromArtikul(4711);
    EXPECT_FALSE(unknown->isStackable());
    EXPECT_EQ(unknown->typeId(), 0);
    EXPECT_EQ(ItemsUtils::getTotalRuneLevels(*unknown), 0);

    // A chest counts down; what never had a time to wait gets none.
    const auto info = std::make_shared<ItemData::Info>();
    info->set_container_backtimer(60);
    info->mutable_art_skills()->Resize(8, 9);
    ItemData chest(info);
    EXPECT_EQ(chest.qualityId(), 5) << "no better than the best there is";
    loop.advance(20'000);
    EXPECT_EQ(chest.containerTimer(), 40);
    sword->setContainerTimer(100);
    EXPECT_FALSE(sword->hasContainerTimer());
}

TEST_F(DataTest, spellsWithACardCanBeMadeStronger) {
    std::vector<std::pair<int, int>> found;
    for (const auto& [spellId, artikulId] : SpellsUtils::getUpgradableAvatarSpellsData(3))
        found.emplace_back(spellId, artikulId);
    EXPECT_EQ(found, (std::vector<std::pair<int, int>>{{71, POTION}, {70, SWORD}}));
    EXPECT_TRUE(SpellsUtils::getUpgradableAvatarSpellsData(4711).empty());

    const auto& dictionaries = DictionariesManager::getInstance();
    EXPECT_EQ(dictionaries.getSpellLevel(70, 1)->level(), 1);
    EXPECT_EQ(dictionaries.getSpellLevel(70, 5)->level(), 2) << "its card has more levels than the spell";
    EXPECT_FALSE(dictionaries.getSpellLevel(71, 1));
}

TEST_F(DataTest, rewardsAreReadByTheirKind) {
    const std::vector<Reward> rewards{reward(1, {0, 5}), reward(1, {4}), reward(1, {10}), reward(132, {2, 1, 10}),
        reward(128, {SWORD, 2}), reward(128, {POTION, 3}), reward(140, {SWORD}), reward(999, {1}),
        reward(137, {5, 60})};
    EXPECT_EQ(RewardsUtils::getResourcesData(rewards).resourcesRaw(), (std::vector{14, 5}));
    EXPECT_THAT(RewardsUtils::getResources(rewards),
        ElementsAre(ResourceRewardData{1, 10}, ResourceRewardData{1, 4}, ResourceRewardData{2, 5}));
    const auto ranges = RewardsUtils::getResourcesRange(rewards);
    ASSERT_EQ(ranges.size(), 2u);
    EXPECT_EQ(ranges[1].formatString(), "6 - 15");
    EXPECT_EQ((ResourceRangeData{1, 1500, 2500}).formatString(true), "1.5K - 2.5K");
    EXPECT_EQ(RewardsUtils::determineFlagsOfRewards(rewards), 7u);
    EXPECT_EQ(RewardsUtils::determineFlagsOfRewards(std::vector{reward(1, {0, 0})}), 0u);

    const auto items = RewardsUtils::getItems(rewards);
    ASSERT_EQ(items.size(), 4u) << "two swords, one more, and a potion that stands for three";
    EXPECT_EQ(items[0]->artikulId(), SWORD);
    EXPECT_EQ(items[3]->currentDurab(), 3);

    RefundedReward refunded;
    *refunded.mutable_reward() = reward(128, {SWORD, 5});
    refunded.set_quantity(2);
    refunded.add_refund(40);
    const auto quantities = RewardsUtils::getItemQuantities(std::vector{refunded});
    ASSERT_EQ(quantities.size(), 1u);
    EXPECT_EQ(quantities[0].refundQuantity, 2);
    EXPECT_EQ(quantities[0].refundResources.coins(), 40);
    EXPECT_EQ(RewardsUtils::getRefundResources(std::vector{refunded}).coins(), 40);
}

TEST_F(DataTest, timesInWords) {
    const std::pair<int, const char*> intervals[]{{0, ""}, {60, "1 min"}, {3600 + 5, "1 hour"},
        {7500, "2 hours 5 mins"}, {86400 + 60, "1 day"}, {93784, "1 day 2 hours"}};
    for (const auto& [seconds, text] : intervals)
        EXPECT_EQ(TimeUtils::intervalToString(unsigned(seconds)), text);
    EXPECT_EQ(TimeUtils::secondsToTimeString(3725), "01:02:05");
    EXPECT_EQ(TimeUtils::secondsToTimeString(90061), "1 day  01:01:01");
    EXPECT_EQ(TimeUtils::secondsToTimeString(90061, false), "25:01:01");
    EXPECT_EQ(TimeUtils::secondsToTimeString(90061, true, true), "1 day ");
    corelib::ServerTime::setTimeZone(3);
    EXPECT_EQ(TimeUtils::getTimeDescription(0), "03:00 01.01.1970");
    EXPECT_EQ(TimeUtils::getTimeDescription(0, false), "01.01.1970");
    EXPECT_EQ(TimeUtils::parseTimeString("1:30:x"), 5400u);
}

TEST_F(DataTest, skillLines) {
    const auto lines = SkillsUtils::describeItem(std::vector<int>(20, 3)); // Of skills that nobody knows.
    EXPECT_TRUE(lines.empty());
    std::vector<int> modifiers(21);
    modifiers[20] = -2;
    const auto changes = SkillsUtils::describeItem({}, modifiers);
    ASSERT_EQ(changes.size(), 1u);
    EXPECT_EQ(changes[0].title(), "Waking");
    EXPECT_EQ(changes[0].formatValue(), "-2%");
    EXPECT_EQ(SkillsUtils::formatValue(-30, 16), "30");
    EXPECT_EQ(SkillsUtils::formatValue(5, 2, true, true), "+5%");
    EXPECT_TRUE(SkillsUtils::describeSpell(4711, 1).empty());
}

TEST_F(DataTest, eventsAndNewsSayWhatTheyCan) {
    EventData::Message message;
    message.set_event_id(7);
    for (const int value : {int(SWORD), 12, 3660})
        message.add_int_params(value);
    message.add_str_params("Ann");
    const EventData event(message);
    EXPECT_TRUE(event.isEventUrgent());
    const auto fill = [&](const char* raw) {
        return EventsUtils::parseText(raw, event, [](const std::string& tag) { return "<" + tag + ">"; });
    };
    EXPECT_EQ(fill("$(str-1)$ won a $(artikul_title)$ and $(int)$ coins, $(backtimer)$"),
        "Ann won a Sword and 12 coins, 1 hour 1 min");
    EXPECT_EQ(fill("$(str-2)$$(medal_title)$ for $(price)$"), " for <price>");

    UserNewsData::Message news;
    news.set_expires(10);
    news.set_content(R"({"en": {"title": "Hello", "button": {"label": "Go", "url": {"11": "https://a.b"}}}, "ru": 7})");
    UserNewsData item(news);
    EXPECT_EQ(item.contentData().title, "Hello");
    EXPECT_TRUE(item.contentData().hasButton());
    EXPECT_EQ(item.contentData().buttonUrl, "https://a.b");
    loop.advance(5'000);
    EXPECT_FALSE(item.isActual());
    const std::string deep =
        R"({"en": {"button": {"label":)" + std::string(200'000, '[') + std::string(200'000, ']') + "}}}";
    for (const std::string& broken : {std::string(), std::string("[]"), std::string(R"({"en": []})"),
             std::string(R"({"en": {"title": 5, "button": "x"}})"), deep})
        EXPECT_FALSE(UserNewsContentData(broken, "en").hasButton());
}
