// Lets new players come back for fourteen evenings, under the rules and prices of the sandbox, and tells what they
// have.
//
//     evenings [PLAYERS [DUELS...]]
//
// So many players of each kind, and the one in the middle of them is told: by default those of 5, 15 and 40 duels an
// evening, and one who plays 15 and pays.

#include "platform/Random.h"
#include "sandbox/game/evenings/Regular.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

using namespace sandbox::game;

namespace {

constexpr int EVENINGS = 14;

using Weeks = std::vector<Evening>;

Weeks live(int duels, bool isPaying, int seed) {
    platform::Random::seed(uint64_t(seed));
    const auto clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop(clock);
    GameServer server(clock, {.dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"});
    server.orders().at("seed").second(std::to_string(seed));
    server.orders().at("hands").second("careful");
    Regular regular(server, loop, duels, isPaying);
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

std::string join(const std::set<std::string>& words) {
    std::string text;
    for (const auto& word : words)
        text += (text.empty() ? "" : ", ") + word;
    return text;
}

void print(const std::vector<Weeks>& players) {
    std::printf("| Evening | Won | Level | Rating | Places | Cards by level | Avatars | Runes | Pets | Chests | New | "
                "Coins | Diamonds "
                "| Shards | Onyxes | Food | Lacks |\n|%s\n",
        "--:|--:|--:|--:|--:|---|--:|--:|--:|--:|--:|--:|--:|--:|--:|--:|---|");
    for (size_t i = 0; i < EVENINGS; ++i) {
        const auto number = [&](const auto& valueOf) { return middle(players, i, valueOf); };
        const auto resource = [&](size_t id) {
            return number([&](const Evening& evening) { return evening.balance[id - 1]; });
        };
        std::printf("| %zu | %d | %d | %d | %d | ", i + 1, number([](const auto& one) { return one.wins; }),
            number([](const auto& one) { return one.level; }), number([](const auto& one) { return one.rating; }),
            number([](const auto& one) { return one.places; }));
        for (size_t level = 0; level < 4; ++level)
            std::printf("%s%d", level ? "/" : "", number([&](const auto& one) { return one.cards[level]; }));
        std::printf(" | %d | %d | %d | %d | %d | ", number([](const auto& one) { return one.avatars; }),
            number([](const auto& one) { return one.runes; }), number([](const auto& one) { return one.pets; }),
            number([](const auto& one) { return one.chests; }),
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
    std::vector<int> first;
    int empty = 0;
    for (const auto& weeks : players) {
        const auto another = std::ranges::find_if(weeks, [](const auto& one) { return one.avatars > 1; });
        first.push_back(int(another - weeks.begin()) + 1);
        empty += int(std::ranges::count_if(weeks, [](const auto& one) { return one.news.empty(); }));
    }
    std::ranges::sort(first);
    std::printf("\nA second avatar came on evening %d to %d, mostly %d. Evenings without anything new: %d of %zu.\n\n",
        first.front(), first.back(), first[first.size() / 2], empty, players.size() * EVENINGS);
}

} // namespace

int main(int count, char** arguments) {
    const int players = count > 1 ? std::atoi(arguments[1]) : 9;
    std::vector<std::pair<int, bool>> kinds{{5, false}, {15, false}, {40, false}, {15, true}};
    if (count > 2)
        kinds.clear();
    for (int i = 2; i < count; ++i)
        kinds.emplace_back(std::atoi(arguments[i]), false);
    for (const auto& [duels, isPaying] : kinds) {
        std::vector<Weeks> all;
        for (int seed = 1; seed <= players; ++seed)
            all.push_back(live(duels, isPaying, seed));
        std::printf("%d duels an evening%s\n\n", duels, isPaying ? ", and pays" : "");
        print(all);
        std::fflush(stdout);
    }
    return 0;
}
