// Plays many duels between opponents and tells how the game plays.
//
//     duels NUMBER [STRENGTH [STRENGTH]]
//
// Strengths are forgiving, careful and cunning. Fails when a rule is broken or a duel doesn't end.

#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "sandbox/game/duel/Trial.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <mutex>
#include <thread>

using namespace sandbox::duel;

namespace {

constexpr int CLASSES = 6;

struct Match {
    std::array<size_t, 2> classes{};
    Trial::Outcome outcome;
};

struct Share {
    int won = 0;
    int of = 0;
    void count(bool isWon) {
        won += isWon;
        ++of;
    }
    double percent() const { return of ? 100.0 * won / of : 0; }
};

std::shared_ptr<const proto::Dictionary> readDictionary() {
    std::ifstream file(DICTIONARIES_FOLDER "/dictionary_en.bin", std::ios::binary);
    return proto::Dictionary::read(std::string{std::istreambuf_iterator<char>(file), {}}).dictionary;
}

// Every class meets every class, on both sides.
std::vector<Match> playAll(
    const std::shared_ptr<const Rules>& rules, int number, const std::array<Opponent::Strength, 2>& strengths) {
    std::vector<Match> matches{size_t(number)};
    std::atomic<int> next = 0;
    std::string foul;
    std::mutex lock;
    const auto play = [&] {
        for (int i = next++; i < number; i = next++) {
            Match& match = matches[size_t(i)];
            match.classes = {size_t(i % CLASSES), size_t(i / CLASSES % CLASSES)};
            const auto side = [&](size_t one) {
                return Trial::Side{rules->duelist(int(match.classes[one]) + 1, 0), strengths[one]};
            };
            try {
                match.outcome = Trial::play(rules, {side(0), side(1)}, uint64_t(i));
            } catch (const std::exception& error) {
                const std::lock_guard guard(lock);
                foul = "Duel " + std::to_string(i) + ": " + error.what();
                next = number;
            }
        }
    };
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency() / 2, 1U, 4U); ++i)
        threads.emplace_back(play);
    threads.clear();
    if (!foul.empty())
        throw std::runtime_error(foul);
    return matches;
}

template <class Value>
void printSpread(const char* title, const std::vector<Match>& matches, const Value& value) {
    std::vector<double> values;
    for (const auto& match : matches)
        values.push_back(value(match.outcome));
    std::ranges::sort(values);
    const auto at = [&](double share) { return values[size_t(share * double(values.size() - 1))]; };
    std::printf("%-20s %5.1f, one in ten below %.1f, one above %.1f\n", title, at(0.5), at(0.1), at(0.9));
}

void print(const std::vector<Match>& matches, const proto::Dictionary& dictionary) {
    Share first;
    Share left;
    std::array<std::array<Share, CLASSES>, CLASSES> classes;
    std::array<Share, CLASSES> totals;
    std::map<int, int> casts;
    std::map<int, Share> winsWith;
    int fives = 0;
    int expressions = 0;
    for (const auto& [fighters, outcome] : matches) {
        first.count(outcome.winner == outcome.first);
        left.count(outcome.winner == 0);
        fives += outcome.fives;
        expressions += outcome.expressions;
        for (const size_t side : {0, 1}) {
            const auto own = fighters[side];
            const auto other = fighters[1 - side];
            const bool isWon = outcome.winner == int(side);
            if (own != other) {
                classes[own][other].count(isWon);
                totals[own].count(isWon);
            }
            for (const auto& [spell, times] : outcome.casts[side]) {
                casts[spell] += times;
                winsWith[spell].count(isWon);
            }
        }
    }

    std::printf("%zu duels. The first to move won %.1f %%, the first of the two %.1f %%.\n", matches.size(),
        first.percent(), left.percent());
    printSpread("Turns", matches, [](const auto& outcome) { return outcome.turns; });
    printSpread("Minutes", matches, [](const auto& outcome) { return outcome.minutes; });
    printSpread("Health of the winner", matches,
        [](const auto& outcome) { return outcome.healthLeft[size_t(outcome.winner)]; });
    const auto decidedAtOnce = [&](int percent) {
        return 100.0 / double(matches.size()) * double(std::ranges::count_if(matches, [&](const auto& match) {
            return match.outcome.lastTurnTook > percent;
        }));
    };
    std::printf(
        "The last turn took more than half of the full health in %.1f %% of the duels, more than 80 %% in %.1f %%\n",
        decidedAtOnce(50), decidedAtOnce(80));
    const auto aDuel = [&](int times) { return times / double(matches.size()); };
    std::printf(
        "In a duel, five in a row %.2f times, words and emotions %.2f times\n", aDuel(fives), aDuel(expressions));
    std::printf("\nWon of 100 against\n%-12s", "");
    const auto nameOf = [&](size_t i) { return dictionary.cults.find(int(i) + 1)->title(); };
    for (size_t i = 0; i < CLASSES; ++i)
        std::printf("%8s", nameOf(i).c_str());
    std::printf("%8s\n", "all");
    for (size_t i = 0; i < CLASSES; ++i) {
        std::printf("%-12s", nameOf(i).c_str());
        for (const auto& share : classes[i])
            std::printf("%8.0f", share.percent());
        std::printf("%8.1f\n", totals[i].percent());
    }
    std::printf("\nCast in a duel, and won by who did\n");
    for (const auto& [spell, times] : casts)
        std::printf("%-20s%6.2f%6.0f %%\n", dictionary.spells.find(spell)->title().c_str(),
            times / (2.0 * double(matches.size()) / CLASSES), winsWith[spell].percent());
}

} // namespace

int main(int count, char** arguments) {
    const int number = count > 1 ? std::atoi(arguments[1]) : 0;
    std::array chosen{Opponent::Strength::CUNNING, Opponent::Strength::CUNNING};
    for (int i = 2; i < std::min(count, 4); ++i)
        chosen[size_t(i) - 2] = Opponent::strengthNamed(arguments[i]).value_or(Opponent::Strength::CUNNING);
    if (number < 1) {
        std::cerr << "duels NUMBER [forgiving|careful|cunning [forgiving|careful|cunning]]\n";
        return 2;
    }
    try {
        const auto dictionary = readDictionary();
        print(playAll(std::make_shared<const Rules>(*dictionary), number, chosen), *dictionary);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
