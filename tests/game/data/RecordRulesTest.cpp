#include "game/data/EventTags.h"
#include "game/data/PowerFormulas.h"
#include "game/data/SkillBounds.h"
#include "proto/Amounts.h"
#include "proto/dictionary/duel.pb.h"

#include <gmock/gmock.h>

using namespace proto;
using namespace game::data;
using testing::ElementsAre;
using testing::Pair;

TEST(SkillBounds, tellWhetherASpellCanBeCast) {
    main::dictionaryData::spell::Level level;
    const auto addPrice = [&](int skillId, int price) {
        auto& added = *level.add_use_price_user_skills();
        added.set_skill_id(skillId);
        added.set_price(price);
    };
    addPrice(2, 0);
    addPrice(1, 10);
    addPrice(7, 1);
    EXPECT_EQ(SkillBounds::findLacking(level, {9, 5})->skill_id(), 1);
    EXPECT_EQ(SkillBounds::findLacking(level, {10, 5})->skill_id(), 7) << "a skill beyond the list is 0";
    EXPECT_EQ(SkillBounds::findLacking(level, {10, 0, 0, 0, 0, 0, 1}), nullptr);

    common::SkillBoundsList bounds;
    bounds.add_relative_bounds()->set_lower_bound(100);
    EXPECT_TRUE(SkillBounds::areMet(bounds, {}));
    auto& bound = *bounds.add_absolute_bounds();
    bound.set_skill_id(2);
    bound.set_upper_bound(30);
    EXPECT_TRUE(SkillBounds::areMet(bounds, {0, 30}));
    EXPECT_FALSE(SkillBounds::areMet(bounds, {0, 31}));
}

TEST(PowerFormulas, countWholeSteps) {
    const struct {
        int extra, divider, coefficient, power, result;
    } cases[] = {
        {0, 10, 3, 25, 6},
        {0, 10, 3, 35, 9},
        {-5, 10, 1, 1, -1},
        {-5, 10, 1, 5, 0},
        {0, 0, 5, 100, 0},
    };
    for (const auto& [extra, divider, coefficient, power, result] : cases) {
        main::dictionaryData::PowerFormula formula;
        formula.set_extra_power(extra);
        formula.set_power_divider(divider);
        formula.set_userskill_coeff(coefficient);
        EXPECT_EQ(PowerFormulas::calculate(formula, power), result) << formula.ShortDebugString() << " " << power;
    }
}

TEST(PowerFormulas, addToTheSkillsThatTheyCompute) {
    const auto formula = std::make_shared<main::dictionaryData::PowerFormula>();
    formula->set_calc_userskill_id(4);
    formula->set_power_divider(10);
    formula->set_userskill_coeff(2);
    std::vector<int> changes{1};
    PowerFormulas::addDeltaCalculatedSkills({formula, formula}, changes, 91, 99);
    EXPECT_THAT(changes, ElementsAre(1)) << "no step was taken";
    PowerFormulas::addDeltaCalculatedSkills({formula, formula}, changes, 95, 105);
    EXPECT_THAT(changes, ElementsAre(1, 0, 0, 4));
}

TEST(EventTags, layOutTheNumbersOfAnEvent) {
    using List = std::vector<int>;
    EXPECT_THAT(EventTags::read(List{8, 1, 7}, List{3, 2, 15}), ElementsAre(Pair(1, List{15}), Pair(8, List{3, 2})));
    EXPECT_THAT(EventTags::read(List{25}, List{1, 2}), ElementsAre(Pair(25, List{1, 2})));
    EXPECT_THAT(EventTags::read(List{1, 1}, List{5, 6, 7}), ElementsAre(Pair(1, List{6})));
}
