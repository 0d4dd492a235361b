#include "sandbox/game/world/Rivals.h"

#include <algorithm>
#include <cmath>

namespace sandbox::game {

namespace {

constexpr int FIRST_ID = 50'001;
constexpr int MILLISECONDS_A_DUEL = 1'000;
constexpr int64_t LONGEST_MEMORY = 2 * 3'600'000; ///< A longer absence changes nothing more.

constexpr const char* BEGINNINGS[] = {
    "Al", "Bran", "Cor", "Dar", "El", "Fin", "Gar", "Hal", "Ir", "Jor", "Kel", "Lyr", "Mor", "Nim", "Or", "Tam"};
constexpr const char* ENDINGS[] = {"ric", "wyn", "dan", "is", "ena", "mir", "ova", "iel", "ton", "ika"};
constexpr int BEST = 3'600;
constexpr int FEWEST_WINS = 2;
constexpr int MOST_WINS = 32;

} // namespace

Rivals::Rivals() {
    for (const char* beginning : BEGINNINGS)
        for (const char* ending : ENDINGS)
            _rivals.push_back({FIRST_ID + int(_rivals.size()), std::string(beginning) + ending, 0, 0, 0});
    std::ranges::shuffle(_rivals, _random);
    for (size_t i = 0; i < _rivals.size(); ++i) { // Few are very good.
        const double share = double(i) / double(_rivals.size());
        _rivals[i].rating = _rivals[i].skill = int(BEST * share * share);
    }
    std::ranges::shuffle(_rivals, _random);
    for (size_t i = 0; i < _rivals.size(); ++i) { // And few have the time to win all evening.
        const double share = double(i + 1) / double(_rivals.size());
        _rivals[i].eagerness = FEWEST_WINS + int((MOST_WINS - FEWEST_WINS) * std::pow(share, 6));
    }
}

void Rivals::playUntil(int64_t now) {
    const int64_t begin = std::max(_playedUntil.value_or(0), now - LONGEST_MEMORY);
    const int64_t duels = (now - begin) / MILLISECONDS_A_DUEL;
    for (int64_t i = 0; i < duels; ++i)
        playDuel(_rivals[_random() % _rivals.size()]);
    _playedUntil = begin + duels * MILLISECONDS_A_DUEL;
}

/// Who stands higher than he belongs wins less.
void Rivals::playDuel(Rival& rival) {
    const double chance = 1 / (1 + std::pow(10, (rival.rating - rival.skill) / 400.0));
    const bool isWinner = _random() % 1000 < 1000 * chance;
    rival.rating = std::max(0, rival.rating + (isWinner ? 25 : -25));
}

const Rival* Rivals::find(int id) const {
    const auto found = std::ranges::find(_rivals, id, &Rival::id);
    return found == _rivals.end() ? nullptr : &*found;
}

} // namespace sandbox::game
