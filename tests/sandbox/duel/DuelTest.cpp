#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/duel/Toll.h"
#include "tests/sandbox/duel/DuelFixture.h"

#include <gtest/gtest.h>

namespace sandbox::duel {

namespace {

enum Spells {
    LUNGE = 11,
    WALL = 12,
    CRY = 13,
    CLEAVE = 14,
    LAST_WORD = 15,
    BLOOM = 34,
    FORGIVENESS = 35,
    BRAND = 42,
    REVENGE = 45,
    SCREAM = 51,
    HUSH = 55,
    COLD = 64
};

int skillOf(const Duel& duel, int userId, Skill skill) {
    return duel.duelist(userId).skills[skill];
}

int health(const Duel& duel, int userId) {
    return skillOf(duel, userId, Skill::HEALTH);
}

// What the first cells that pop do to somebody.
Skills firstChange(const FieldChanges& field, int userId) {
    for (const auto& change : std::get<CellsPopped>(field.actions.front()).players) {
        if (change.userId == userId)
            return change.delta;
    }
    return {};
}

// "aarahm" becomes "aaarhm".
TurnDone makeLine(Duel& duel) {
    return duel.swap({3, 0}, {2, 0});
}

Duel duelWith(std::string_view lowestRow, const Skills& mine, const Skills& yours) {
    Duelist me = rules()->duelist(VALOR, ME);
    Duelist you = rules()->duelist(JOY, YOU);
    mine.forEach([&](Skill skill, int amount) { me.skills[skill] = amount; });
    yours.forEach([&](Skill skill, int amount) { you.skills[skill] = amount; });
    Duel duel(rules(), me, you, 7, {.field = field(lowestRow), .firstUserId = ME});
    duel.startTurn();
    return duel;
}

Skills with(Skill skill, int amount) {
    Skills skills;
    skills[skill] = amount;
    return skills;
}

} // namespace

TEST(Duel, linesDoWhatTheirCellsSay) {
    const struct {
        const char* lowestRow;
        int whom;
        Skill skill;
        bool isGood;
    } cases[] = {{"mmrmhm", ME, Skill::MANA, true}, {"rrsrhm", ME, Skill::RAGE, true},
        {"ssrshm", ME, Skill::SHIELD, true}, {"aarahm", YOU, Skill::HEALTH, false},
        {"hhrham", ME, Skill::HEALTH, true}};
    for (const auto& [lowestRow, whom, skill, isGood] : cases) {
        Duel duel = duelWith(lowestRow, with(Skill::HEALTH, 50), {});
        const int change = firstChange(makeLine(duel).field, whom)[skill];
        EXPECT_TRUE(isGood ? change > 0 : change < 0) << lowestRow;
    }
}

TEST(Duel, longerLinesBringMoreThanTheirCells) {
    Duel three = duelWith("aarahm", {}, {});
    Field wide = field("aaraam");
    wide.set({2, 1}, Rules::ATTACK);
    Duel five = duelOf(VALOR, JOY, wide);
    const auto turn = five.swap({2, 1}, {2, 0});
    EXPECT_TRUE(turn.field.isFiveInRow);
    EXPECT_LT(
        firstChange(turn.field, YOU)[Skill::HEALTH] * 3, firstChange(makeLine(three).field, YOU)[Skill::HEALTH] * 5);
}

TEST(Duel, aWholeShieldBreaksInPlaceOfItsBearer) {
    Duel duel = duelWith("aarahm", {}, with(Skill::SHIELD, 4));
    const Skills change = firstChange(makeLine(duel).field, YOU);
    EXPECT_EQ(change[Skill::SHIELD], -4);
    EXPECT_EQ(change[Skill::HEALTH], 0);

    duel = duelWith("aarahm", {}, with(Skill::SHIELD, 3));
    EXPECT_LT(firstChange(makeLine(duel).field, YOU)[Skill::HEALTH], 0);
}

TEST(Duel, gatheredRageMakesOneBlowHarder) {
    Duel calm = duelWith("aarahm", with(Skill::RAGE, 3), {});
    Duel angry = duelWith("aarahm", with(Skill::RAGE, 4), {});
    const int usual = firstChange(makeLine(calm).field, YOU)[Skill::HEALTH];
    const auto turn = makeLine(angry);
    EXPECT_EQ(firstChange(turn.field, YOU)[Skill::HEALTH], 2 * usual);
    EXPECT_EQ(firstChange(turn.field, ME)[Skill::RAGE], -4);
}

TEST(Duel, aTurnThatHasTakenHalfOfTheHealthHurtsHalf) {
    Skills mine = with(Skill::MANA, 100);
    mine[Skill::WILL] = 210; // A spell is three times as strong as usual.
    Duel duel = duelWith("aarahm", mine, {});
    Duel usual = duel;
    const auto lunge = [&duel] { return Toll::of(duel.cast({LUNGE})).front().wounds; };
    const auto blowOf = [](Duel& of) { return firstChange(makeLine(of).field, YOU)[Skill::HEALTH]; };
    const int heavyBlow = lunge();
    EXPECT_EQ(2 * blowOf(duel), blowOf(usual));
    for (int i = 0; i < 4; ++i)
        nextTurn(duel);
    EXPECT_EQ(lunge(), heavyBlow) << "Each turn begins anew";
}

TEST(Duel, refusesWhatCantBeDone) {
    Duel duel = duelOf(VALOR, JOY, field("aarahm"));
    const struct {
        const char* what;
        Refusal refusal;
        Refusal expected;
    } cases[] = {
        {"a line", duel.checkSwap(ME, {3, 0}, {2, 0}), Refusal::NONE},
        {"the other way round", duel.checkSwap(ME, {2, 0}, {3, 0}), Refusal::NONE},
        {"no line", duel.checkSwap(ME, {0, 5}, {1, 5}), Refusal::NO_LINE},
        {"not beside each other", duel.checkSwap(ME, {3, 0}, {1, 0}), Refusal::NO_LINE},
        {"beside the field", duel.checkSwap(ME, {0, 0}, {-1, 0}), Refusal::INVALID_POSITION},
        {"not my turn", duel.checkSwap(YOU, {3, 0}, {2, 0}), Refusal::NOT_OWNER},
        {"a spell", duel.checkCast(ME, {LUNGE}), Refusal::NONE},
        {"your spell", duel.checkCast(ME, {BRAND}), Refusal::NO_SUCH_SPELL},
        {"out of bounds", duel.checkCast(ME, {LAST_WORD}), Refusal::SPELL_UNAVAILABLE},
        {"aimed at the edge", duel.checkCast(ME, {CLEAVE}, {3, 7}), Refusal::NONE},
        {"aimed beside the field", duel.checkCast(ME, {CLEAVE}, {6, 3}), Refusal::INVALID_POSITION},
    };
    for (const auto& [what, refusal, expected] : cases)
        EXPECT_EQ(refusal, expected) << what;

    duel.cast({LUNGE});
    EXPECT_EQ(duel.checkCast(ME, {LUNGE}), Refusal::SPELL_UNAVAILABLE) << "It cools down";
    EXPECT_EQ(duel.checkSwap(ME, {3, 0}, {2, 0}), Refusal::NONE) << "A cast doesn't end the turn";
    makeLine(duel);
    EXPECT_EQ(duel.checkCast(ME, {WALL}), Refusal::WRONG_PHASE) << "A swap does";
    duel.surrender(YOU);
    EXPECT_EQ(duel.checkCast(ME, {WALL}), Refusal::IS_OVER);
    EXPECT_EQ(duel.winnerId(), ME);
}

TEST(Duel, lastingEffectsAreTakenBackInTime) {
    Duel duel = duelOf(VALOR, JOY);
    const int before = skillOf(duel, ME, Skill::ATTACK);
    duel.cast({CRY});
    for (const int turn : {1, 2, 3}) {
        EXPECT_GT(skillOf(duel, ME, Skill::ATTACK), before) << turn;
        nextTurn(duel);
        nextTurn(duel);
    }
    EXPECT_EQ(skillOf(duel, ME, Skill::ATTACK), before);
    EXPECT_EQ(duel.duelist(ME).effects.size(), rules()->duelist(VALOR, ME).effects.size() + 1) << "The gift stays";
}

TEST(Duel, whoIsStunnedLosesOneTurn) {
    Duel duel = duelOf(FEAR, JOY, field("aarahm"));
    duel.cast({SCREAM});
    nextTurn(duel);
    EXPECT_EQ(duel.ownerId(), YOU);
    EXPECT_FALSE(duel.canAct());
    nextTurn(duel);
    nextTurn(duel);
    EXPECT_TRUE(duel.canAct());
}

TEST(Duel, whoIsParalysedCanOnlyCast) {
    Duel duel = duelOf(SORROW, VALOR, field("aarahm"));
    duel.cast({COLD});
    nextTurn(duel);
    EXPECT_TRUE(duel.canAct());
    EXPECT_EQ(duel.checkSwap(YOU, {3, 0}, {2, 0}), Refusal::PARALYZED);
    EXPECT_EQ(duel.checkCast(YOU, {LUNGE}), Refusal::NONE);
    nextTurn(duel);
    nextTurn(duel);
    EXPECT_EQ(duel.checkSwap(YOU, {3, 0}, {2, 0}), Refusal::NONE);
}

TEST(Duel, silenceLeavesThingsAlone) {
    constexpr int POTION = 201;
    Duelist you = rules()->duelist(VALOR, YOU);
    you.skills[Skill::MANA] = 100;
    rules()->equip(you, POTION);
    const SpellKey drink = you.spells.back().key;
    you.skills[Skill::HEALTH] = 50;
    Duelist me = rules()->duelist(FEAR, ME);
    me.skills[Skill::MANA] = 100;
    Duel duel(rules(), me, you, 7, {.field = field("aarahm"), .firstUserId = ME});
    duel.startTurn();
    duel.cast({HUSH});
    nextTurn(duel);
    EXPECT_EQ(duel.checkCast(YOU, {LUNGE}), Refusal::SPELL_UNAVAILABLE);
    ASSERT_EQ(duel.checkCast(YOU, drink), Refusal::NONE);
    duel.cast(drink);
    EXPECT_EQ(duel.checkCast(YOU, drink), Refusal::SPELL_UNAVAILABLE) << "It was the last";
    for (int i = 0; i < 4; ++i)
        nextTurn(duel);
    EXPECT_EQ(duel.checkCast(YOU, {LUNGE}), Refusal::NONE);
}

TEST(Duel, nobodyWastesAPotion) {
    constexpr int HEALTH_POTION = 201, MANA_POTION = 202, FURY_POTION = 203;
    const auto check = [](int potion, Skill skill, int amount) {
        Duelist me = rules()->duelist(VALOR, ME);
        me.skills[skill] = amount;
        rules()->equip(me, potion);
        Duel duel(rules(), me, rules()->duelist(FEAR, YOU), 7, {.firstUserId = ME});
        duel.startTurn();
        return duel.checkCast(ME, me.spells.back().key);
    };
    EXPECT_EQ(check(HEALTH_POTION, Skill::HEALTH, 100), Refusal::NOTHING_GAINED);
    EXPECT_EQ(check(HEALTH_POTION, Skill::HEALTH, 99), Refusal::NONE);
    EXPECT_EQ(check(MANA_POTION, Skill::MANA, 100), Refusal::NOTHING_GAINED);
    EXPECT_EQ(check(FURY_POTION, Skill::MANA, 100), Refusal::NONE) << "what lasts is never lost";
}

TEST(Duel, delayedSpellsComeWhenTheirTurnHasCome) {
    Duel duel = duelOf(HATE, JOY);
    const auto cast = duel.cast({REVENGE});
    EXPECT_TRUE(cast.effects.empty());
    ASSERT_EQ(cast.delay, 2);
    const int before = health(duel, YOU);
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(nextTurn(duel).appliedDelayedSpells.empty());
    EXPECT_EQ(health(duel, YOU), before);
    EXPECT_EQ(nextTurn(duel).appliedDelayedSpells, std::vector{cast.delayedSpellId});
    EXPECT_LT(health(duel, YOU), before);
}

TEST(Duel, fireBurnsUnderTheShieldUntilItIsForgiven) {
    Duel duel = duelOf(HATE, LOVE);
    duel.cast({BRAND});
    const int before = health(duel, YOU);
    nextTurn(duel);
    const int burnt = health(duel, YOU);
    EXPECT_LT(burnt, before);
    duel.cast({FORGIVENESS});
    nextTurn(duel);
    nextTurn(duel);
    EXPECT_GE(health(duel, YOU), burnt);
}

TEST(Duel, changedCellsMakeLinesForTheCaster) {
    Duel duel = duelOf(LOVE, JOY, field("mrhahm")); // A heart on both sides of the four that change.
    const auto cast = duel.cast({BLOOM}, {3, 0});
    const auto& actions = cast.effects.back().field.actions;
    ASSERT_GE(actions.size(), 3U);
    EXPECT_EQ(std::get<CellsChanged>(actions[0]).kind, Rules::HEALTH);
    EXPECT_EQ(std::get<CellsPopped>(actions[1]).kind, Rules::HEALTH);
    EXPECT_TRUE(std::holds_alternative<CellsAdded>(actions[2]));
}

// A blow of a spell is told when it strikes, what stones and fire do when all has been seen.
TEST(Duel, eachIsToldWhatItHasDoneToHim) {
    const auto textOf = [](const std::vector<Toll>& tolls) {
        std::string text;
        for (const auto& [userId, effectId, wounds, healing, isShieldBroken] : tolls)
            text += std::string(userId == ME ? "me" : "you") + (isShieldBroken ? " shield" : "") +
                    (wounds ? " hurt" : "") + (healing ? " healed" : "") + (effectId ? " at once; " : "; ");
        return text;
    };
    Duel duel = duelWith("aarahm", {}, with(Skill::SHIELD, 4));
    EXPECT_EQ(textOf(Toll::of(makeLine(duel))), "you shield; ");
    duel = duelWith("hhrham", with(Skill::HEALTH, 50), {});
    EXPECT_EQ(textOf(Toll::of(makeLine(duel))), "me healed; ");
    duel = duelOf(HATE, LOVE);
    EXPECT_EQ(textOf(Toll::of(duel.cast({BRAND}))), "");
    EXPECT_EQ(textOf(Toll::of(nextTurn(duel))), "you hurt; ");
    duel = duelOf(VALOR, LOVE);
    EXPECT_EQ(textOf(Toll::of(duel.cast({LUNGE}))), "you hurt at once; ");
}

TEST(Duel, theLastBlowTellsItsWholeStrength) {
    const auto woundsOf = [](int will, int shield, int healthLeft) {
        Skills mine = with(Skill::MANA, 100);
        mine[Skill::WILL] = will;
        Skills yours = with(Skill::SHIELD, shield);
        yours[Skill::HEALTH] = healthLeft;
        return Toll::of(duelWith("aarahm", mine, yours).cast({LUNGE})).front().wounds;
    };
    const struct {
        const char* what;
        int will;
        int shield;
    } cases[] = {{"a blow", 10, 0}, {"through a shield", 210, 4}, {"more than half of his full health", 410, 0}};
    for (const auto& [what, will, shield] : cases)
        EXPECT_EQ(woundsOf(will, shield, 3), woundsOf(will, shield, 100)) << what;

    Duelist me = rules()->duelist(JOY, ME), you = rules()->duelist(VALOR, YOU);
    me.skills[Skill::HEALTH] = 3;
    you.skills[Skill::SHIELD] = you.skills[Skill::MAX_SHIELD];
    Duel duel(rules(), me, you, 7, {.field = field("aarahm"), .firstUserId = ME});
    duel.startTurn();
    EXPECT_GT(Toll::of(makeLine(duel)).back().wounds, 3) << "What strikes back";
}

// A card may teach a spell that no duel knows: then it is won, grows, and is never cast.
TEST(Spells, ofCardsAreKnownToTheirAvatars) {
    for (const auto& cult : dictionary().cults.all())
        for (const int card : dictionary().artikulGroups.find(cult->artikul_group_id())->artikul_ids()) {
            const auto known = rules()->duelist(cult->cult_id(), ME).spells;
            const int spellId = dictionary().itemArtikuls.find(card)->spell_id();
            EXPECT_TRUE(std::ranges::any_of(known, [&](const auto& each) { return each.key.spellId == spellId; }))
                << cult->title() << " lacks the spell of card " << card;
        }
}

// Not only by the stones that may burst of it.
TEST(Spells, canAllBeHeard) {
    using Types = proto::main::SpellType;
    const auto isSound = [](const std::string& key) { return dictionary().sounds.find(key) != nullptr; };
    for (const auto& spell : dictionary().spells.all()) {
        if (spell->type_id() == Types::ST_RUNE)
            continue;
        bool isHeard = isSound(spell->sound_key());
        for (const int id : spell->mod_effects())
            isHeard = isHeard || isSound(dictionary().modifyingEffects.find(id)->sound());
        for (const int id : spell->field_effects())
            isHeard = isHeard || isSound(dictionary().fieldEffects.find(id)->sound());
        EXPECT_TRUE(isHeard) << spell->spell_id() << " " << spell->title();
    }
}

} // namespace sandbox::duel
