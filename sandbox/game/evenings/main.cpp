// Lets new players come back for four weeks, under the rules and prices of the sandbox, and tells what they have.
//
//     evenings [PLAYERS [KIND...]]
//
// So many players of each kind, and the one in the middle of them is told. A kind is its number of duels an evening:
// 5, 15 and 40 when none is named, and "15 pays" and "15 gambles".

#include "platform/Random.h"
#include "sandbox/game/evenings/Regular.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

using namespace sandbox::game;

namespace {

constexpr int EVENINGS = 28;
constexpr int FIRST_DUELS = 10;

using Weeks = std::vector<Evening>;
using Habit = Regular::Habit;

Weeks live(int duels, Habit habit, int seed) {
    platform::Random::seed(uint64_t(seed));
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    GameServer server(clock, {.dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"});
    server.orders().at("seed").second(std::to_string(seed));
    server.orders().at("hands").second("careful");
    Regular regular(server, loop, duels, habit);
    Weeks weeks;
    for (int i = 0; i < EVENINGS; ++i)
        weeks.push_back(regular.spendEvening());
    return weeks;
}

/// Of all players, the value in the middle.
int middle(const std::vector<Weeks>& players, size_t evening, const auto& valueOf) {
    std::vector<int> values;
    for (const auto& weeks : players)
        values.push_back(valueOf(weeks[evening]));
    std::ranges::sort(values);
    return values[values.size() / 2];
}

int percent(int part, int whole) {
    return whole == 0 ? 0 : (200 * part + whole) / (2 * whole);
}

/// Of all players together.
int sum(const std::vector<Weeks>& players, size_t evening, const auto& valueOf) {
    int total = 0;
    for (const auto& weeks : players)
        total += int(valueOf(weeks[evening]));
    return total;
}

std::string join(const std::set<std::string>& words) {
    std::string text;
    for (const auto& word : words)
        text += (text.empty() ? "" : ", ") + word;
    return text;
}

void tellTotals(const std::vector<Weeks>& players) {
    std::vector<int> second;
    std::vector<int> jackpots;
    std::vector<int> empty(EVENINGS / 7);
    int firstWins = 0, wins = 0, duels = 0, guardians = 0, guardiansBeaten = 0;
    for (const auto& weeks : players) {
        const auto another = std::ranges::find_if(weeks, [](const auto& one) { return one.avatars > 1; });
        second.push_back(int(another - weeks.begin()) + 1);
        int fought = 0;
        for (size_t i = 0; i < weeks.size(); ++i) {
            empty[i / 7] += weeks[i].news.empty();
            jackpots.insert(jackpots.end(), weeks[i].jackpots.begin(), weeks[i].jackpots.end());
            for (const auto& duel : weeks[i].duels) {
                (fought++ < FIRST_DUELS ? firstWins : wins) += duel.isWon;
                guardians += duel.isAgainstGuardian;
                guardiansBeaten += duel.isAgainstGuardian && duel.isWon;
            }
        }
        duels += fought - FIRST_DUELS;
    }
    std::ranges::sort(second);
    std::ranges::sort(jackpots);
    std::printf("\nWon: %d%% of the first %d duels, %d%% of the others, %d%% of %d against guardians.\n",
        percent(firstWins, FIRST_DUELS * int(players.size())), FIRST_DUELS, percent(wins, duels),
        percent(guardiansBeaten, guardians), guardians);
    std::printf("A second avatar came on evening %d to %d, mostly %d. Evenings without anything new, by week:",
        second.front(), second.back(), second[second.size() / 2]);
    for (const int count : empty)
        std::printf(" %d", count);
    std::printf(" of %zu.\n", players.size() * 7);
    if (!jackpots.empty())
        std::printf("Jackpots: %zu, of %d to %d diamonds.\n", jackpots.size(), jackpots.front(), jackpots.back());
    std::printf("\nWhat the first of them had for the first time in the last two weeks:\n");
    for (size_t i = EVENINGS / 2; i < EVENINGS; ++i)
        std::printf("%zu. %s\n", i + 1, join(players.front()[i].news).c_str());
    std::printf("\n");
}

void print(const std::vector<Weeks>& players) {
    std::printf("| Evening | Won %% | Skills | Health | Level | Rating | Places | Cards by level | Avatars | Runes | "
                "Pets | Chests | Idle %% "
                "| New | Coins | Diamonds | Shards | Onyxes | Food | Lacks |\n|%s\n",
        "--:|--:|--:|--:|--:|--:|--:|---|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|---|");
    for (size_t i = 0; i < EVENINGS; ++i) {
        const auto number = [&](const auto& valueOf) { return middle(players, i, valueOf); };
        const auto resource = [&](size_t id) {
            return number([&](const Evening& evening) { return evening.balance[id - 1]; });
        };
        /// Of all duels of the evening.
        const auto mean = [&](const auto& valueOf) {
            int total = 0, count = 0;
            for (const auto& weeks : players)
                for (const auto& duel : weeks[i].duels) {
                    total += valueOf(duel);
                    ++count;
                }
            return count == 0 ? 0 : total / count;
        };
        std::printf("| %zu | %d | %d : %d | %d : %d | %d | %d | %d | ", i + 1,
            mean([](const auto& duel) { return 100 * duel.isWon; }),
            mean([](const auto& duel) { return duel.skills[0]; }),
            mean([](const auto& duel) { return duel.skills[1]; }),
            mean([](const auto& duel) { return duel.health[0]; }),
            mean([](const auto& duel) { return duel.health[1]; }), number([](const auto& one) { return one.level; }),
            number([](const auto& one) { return one.rating; }), number([](const auto& one) { return one.places; }));
        for (size_t level = 0; level < 4; ++level)
            std::printf("%s%d", level ? "/" : "", number([&](const auto& one) { return one.cards[level]; }));
        std::printf(" | %d | %d | %d | %d | %d | %d | ", number([](const auto& one) { return one.avatars; }),
            number([](const auto& one) { return one.runes; }), number([](const auto& one) { return one.pets; }),
            number([](const auto& one) { return one.chests; }),
            percent(sum(players, i, [](const auto& one) { return one.idleChests; }),
                sum(players, i, [](const auto& one) { return one.chests; })),
            number([](const auto& one) { return int(one.news.size()); }));
        std::map<std::string, size_t> wants;
        for (const auto& weeks : players)
            for (const auto& want : weeks[i].wants)
                ++wants[want];
        std::set<std::string> common;
        for (const auto& [want, count] : wants)
            if (2 * count > players.size())
                common.insert(want);
        std::printf("%d | %d | %d | %d | %d | %s |\n", resource(1), resource(2), resource(7), resource(9), resource(10),
            join(common).c_str());
    }
    tellTotals(players);
}

} // namespace

int main(int count, char** arguments) {
    const int players = count > 1 ? std::atoi(arguments[1]) : 9;
    if (players < 1) {
        std::fprintf(
            stderr, "evenings [PLAYERS [KIND...]]: a kind is 15, \"15 pays\" or \"15 gambles\" duels an evening\n");
        return 2;
    }
    std::vector<std::string> kinds(arguments + std::min(count, 2), arguments + count);
    if (kinds.empty())
        kinds = {"5", "15", "40", "15 pays", "15 gambles"};
    for (const auto& kind : kinds) {
        const auto habit = kind.ends_with("pays")      ? Habit::PAYING
                           : kind.ends_with("gambles") ? Habit::GAMBLING
                                                       : Habit::SAVING;
        std::vector<Weeks> all;
        for (int seed = 1; seed <= players; ++seed)
            all.push_back(live(std::atoi(kind.c_str()), habit, seed));
        std::printf("%s duels an evening\n\n", kind.c_str());
        print(all);
        std::fflush(stdout);
    }
    return 0;
}
