#include "sandbox/game/duel/Trial.h"
#include "tests/sandbox/duel/DuelFixture.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace sandbox::duel {

using Strength = Opponent::Strength;

namespace {

// With a pet, a potion of each kind and three runes.
Duelist armed(int monsterId, int seed) {
    Duelist duelist = rules()->duelist(monsterId, 0);
    for (const int potion : {201, 202, 203, 204})
        rules()->equip(duelist, potion, 1, 2);
    rules()->equip(duelist, 401 + seed % 3);
    for (int i = 0; i < 3; ++i)
        rules()->equip(duelist, 301 + (seed + i) % 6, 1 + seed % 5);
    return duelist;
}

} // namespace

// The referee follows each move and throws when a rule is broken.
TEST(Opponent, playsByTheRulesToTheEnd) {
    constexpr Strength STRENGTHS[] = {Strength::CUNNING, Strength::CAREFUL, Strength::FORGIVING};
    std::vector<int> turns;
    for (int i = 0; i < 240; ++i) {
        const auto duelist = [&](int monsterId) {
            return i % 4 == 0 ? armed(monsterId, i) : rules()->duelist(monsterId, 0);
        };
        const auto outcome = Trial::play(rules(),
            {Trial::Side{duelist(1 + i % 6), STRENGTHS[i % 3]}, {duelist(1 + i / 6 % 6), STRENGTHS[i / 3 % 3]}},
            uint64_t(i));
        turns.push_back(outcome.turns);
    }
    std::ranges::sort(turns);
    EXPECT_GE(turns[turns.size() / 2], 10);
    EXPECT_LE(turns[turns.size() / 2], 20);
}

// A server that was started anew goes on with a duel by its seed and its moves.
TEST(Opponent, playsTheSameDuelAgain) {
    const auto play = [](uint64_t seed) {
        const auto outcome = Trial::play(rules(), {Trial::Side{armed(FEAR, 1)}, {armed(SORROW, 2)}}, seed);
        return std::tuple(outcome.winner, outcome.turns, outcome.healthLeft, outcome.casts, outcome.minutes);
    };
    EXPECT_EQ(play(3), play(3));
    EXPECT_NE(play(3), play(4));
}

TEST(Opponent, theStrongerOneWins) {
    const auto winsOf = [](Strength one, Strength other) {
        int wins = 0;
        for (int i = 0; i < 60; ++i)
            wins += Trial::play(rules(),
                        {Trial::Side{rules()->duelist(1 + i % 6, 0), one}, {rules()->duelist(1 + i % 6, 0), other}},
                        uint64_t(i))
                        .winner == 0;
        return wins;
    };
    EXPECT_GT(winsOf(Strength::CUNNING, Strength::FORGIVING), 55);
    EXPECT_GT(winsOf(Strength::CUNNING, Strength::CAREFUL), 30);
}

// Two duels look the same, but other cells are going to fall: a thought must not differ.
TEST(Opponent, doesNotKnowWhatWillFall) {
    for (int i = 0; i < 10; ++i) {
        const Field field = Duel(rules(), rules()->duelist(JOY, ME), rules()->duelist(HATE, YOU), uint64_t(i)).field();
        std::vector<std::pair<Position, Position>> moves;
        for (const uint64_t fate : {1, 2, 3}) {
            Duel duel(rules(), rules()->duelist(JOY, ME), rules()->duelist(HATE, YOU), fate,
                {.field = field, .firstUserId = ME});
            duel.startTurn();
            const auto move = Opponent(ME, Strength::CUNNING, 5).think(duel);
            moves.emplace_back(move.position, move.other);
        }
        EXPECT_EQ(moves, std::vector(3, moves.front()));
    }
}

TEST(Opponent, takesTheWinningBlowUnlessItForgives) {
    for (const Strength strength : {Strength::CUNNING, Strength::CAREFUL, Strength::FORGIVING}) {
        Duelist you = rules()->duelist(VALOR, YOU);
        you.skills[Skill::HEALTH] = 1;
        Field field = duel::field("aarahm");
        field.set({1, 5}, Rules::MANA); // Another move.
        field.set({3, 5}, Rules::MANA);
        Duel duel(rules(), rules()->duelist(VALOR, ME), you, 7, {.field = field, .firstUserId = ME});
        duel.startTurn();
        ASSERT_GT(duel.field().findEffectiveSwaps().size(), 1U);
        const auto move = Opponent(ME, strength, 5).think(duel);
        duel.swap(move.position, move.other);
        EXPECT_EQ(duel.isOver(), strength != Strength::FORGIVING);
    }
}

TEST(Opponent, theWinnerIsPoliteAtTheEnd) {
    constexpr int GOOD_DUEL = 6;
    int politeWinners = 0;
    for (uint64_t seed = 0; seed < 20; ++seed) {
        Duel duel = duelOf(VALOR, JOY);
        Opponent winner(ME, Strength::CAREFUL, seed), loser(YOU, Strength::CAREFUL, seed);
        winner.feel(duel);
        loser.feel(duel);
        duel.surrender(YOU);
        const auto said = winner.feel(duel);
        politeWinners += said && said->emotionId == GOOD_DUEL;
        EXPECT_FALSE(loser.feel(duel)) << "he is falling";
    }
    EXPECT_GT(politeWinners, 5);
}

} // namespace sandbox::duel
