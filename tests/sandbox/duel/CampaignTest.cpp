#include "proto/Dictionary.h"
#include "proto/dictionary/campaign.pb.h"
#include "sandbox/game/duel/Opponent.h"
#include "tests/sandbox/duel/DuelFixture.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace sandbox::duel {

namespace {

enum HintTypes { SWAP_CELLS = 1, SHOW_SKILL, CAST_SPELL, MESSAGE, TAP_LONG_EFFECT };

Duel duelOfCombat(int combatId, int classId) {
    const auto combat = rules()->campaignCombat(combatId, ME);
    return {rules(), rules()->duelist(classId, ME), combat.opponent, uint64_t(classId), combat.opening};
}

// What the hint asks for can be done now, and is.
void follow(const proto::main::dictionaryData::PveHint& hint, Duel& duel) {
    const auto& numbers = hint.parameters();
    if (hint.type_id() == SWAP_CELLS) {
        const Position moved{numbers[1], numbers[2]};
        const Position other{numbers[3], numbers[4]};
        ASSERT_EQ(duel.checkSwap(ME, moved, other), Refusal::NONE) << hint.text();
        duel.swap(moved, other);
    } else if (hint.type_id() == CAST_SPELL) {
        const auto& spell = duel.duelist(ME).spells[size_t(numbers[1]) - 1];
        const Position aim{numbers[2], numbers[3]};
        ASSERT_EQ(duel.checkCast(ME, spell.key, aim), Refusal::NONE) << hint.text() << " as " << spell.key.spellId;
        duel.cast(spell.key, aim);
    } else if (hint.type_id() == TAP_LONG_EFFECT) {
        const auto& effects = duel.duelist(numbers[1] == 1 ? ME : duel.opponentOf(ME).userId).effects;
        const auto visible = std::ranges::count_if(effects, [](const auto& effect) { return effect.turnsLeft > 0; });
        EXPECT_GE(visible, numbers[2]) << hint.text();
    }
}

/// Or a blow would vanish in a shield that nobody sees, and a pet would bite for unseen mana.
void expectNothingHidden(const Duel& duel, int lesson) {
    static const std::pair<int, Skill> SKILLS[]{{1, Skill::SHIELD}, {2, Skill::MANA}, {4, Skill::RAGE}};
    const int hidden = int(dictionary().pveCombats.find(lesson)->locked_content_flags());
    for (const auto& [flag, skill] : SKILLS)
        for (const auto& duelist : {duel.duelist(ME), duel.opponentOf(ME)})
            EXPECT_TRUE(!(hidden & flag) || duelist.skills[skill] == 0) << lesson << " hides " << flag;
}

} // namespace

// With every avatar: who comes back later is taught as well.
TEST(Campaign, itsHintsCanBeFollowed) {
    std::set<int> types;
    for (const auto& combat : dictionary().pveCombats.all()) {
        for (int classId = VALOR; classId <= SORROW; ++classId) {
            Duel duel = duelOfCombat(combat->combat_id(), classId);
            duel.start();
            while (duel.turnNumber() < 7 && !duel.isOver()) {
                duel.startTurn();
                for (const auto& hint :
                    dictionary().pveHintsByCombatAndTurn.find({combat->combat_id(), duel.turnNumber()})) {
                    types.insert(hint->type_id());
                    follow(*hint, duel);
                }
                const int owner = duel.ownerId();
                while (duel.canAct()) {
                    const auto move = Opponent(owner, Opponent::Strength::FORGIVING, 3).think(duel);
                    if (move.kind == Opponent::Move::Kind::SWAP)
                        duel.swap(move.position, move.other);
                    else
                        duel.cast(move.spell, move.position);
                }
                duel.endTurn();
            }
        }
    }
    EXPECT_EQ(types.size(), 5U) << "There is a hint of each kind";
}

// Who tries at once what he has just read shall not find it asleep.
TEST(Campaign, thePetIsAwakeWhenItIsSpokenOf) {
    constexpr int BRIDGE = 4, HINT = 13, FIRST_PET = 401;
    const auto combat = rules()->campaignCombat(BRIDGE, ME);
    Duelist me = rules()->duelist(VALOR, ME);
    rules()->equip(me, FIRST_PET);
    Duel duel(rules(), me, combat.opponent, 1, combat.opening);
    const auto isSpokenOf = [&] {
        const auto& hints = dictionary().pveHintsByCombatAndTurn.find({BRIDGE, duel.turnNumber()});
        return std::ranges::any_of(hints, [](const auto& hint) { return hint->hint_id() == HINT; });
    };
    duel.start();
    for (duel.startTurn(); !isSpokenOf() && duel.turnNumber() < 50;)
        nextTurn(duel);
    EXPECT_EQ(duel.checkCast(ME, duel.duelist(ME).spells.back().key), Refusal::NONE) << "turn " << duel.turnNumber();
}

// Who is taught moves, but not well: as a rule he wins all the same.
TEST(Campaign, nobodyHasToLoseALesson) {
    constexpr int PLAYERS = 100;
    for (int lesson = 1; lesson <= 5; ++lesson) {
        int lost = 0;
        for (int seed = 0; seed < PLAYERS; ++seed) {
            const auto combat = rules()->campaignCombat(lesson, ME);
            Duel duel(rules(), rules()->duelist(VALOR, ME), combat.opponent, uint64_t(seed), combat.opening);
            Opponent teacher(combat.opponent.userId, Opponent::strengthOf(combat.level), uint64_t(seed));
            Dice dice(uint64_t(seed) + 1'000);
            duel.start();
            while (!duel.isOver()) {
                duel.startTurn();
                while (duel.canAct()) {
                    if (duel.ownerId() == ME) {
                        const auto swaps = duel.field().findEffectiveSwaps();
                        const auto& [moved, other] = swaps[size_t(dice.roll(int(swaps.size())))];
                        duel.swap(moved, other);
                        continue;
                    }
                    const auto move = teacher.think(duel);
                    if (move.kind == Opponent::Move::Kind::SWAP)
                        duel.swap(move.position, move.other);
                    else if (move.kind == Opponent::Move::Kind::CAST)
                        duel.cast(move.spell, move.position);
                    else
                        break;
                }
                duel.endTurn();
                expectNothingHidden(duel, lesson);
            }
            lost += duel.winnerId() != ME;
        }
        std::printf("Lesson %d: %d of %d lose who swap at random\n", lesson, lost, PLAYERS);
        EXPECT_LE(lost, 5) << "lesson " << lesson;
    }
}

} // namespace sandbox::duel
