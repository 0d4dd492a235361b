#include "sandbox/line/LineQuality.h"

namespace sandbox {

namespace {

constexpr int SHORTEST_STALL = 2'000;
constexpr int LONGEST_STALL = 6'000;

} // namespace

const std::map<std::string, LineQuality, std::less<>>& LineQuality::all() {
    static const std::map<std::string, LineQuality, std::less<>> lines{
        {"near", {}},
        {"home", {.leastDelay = 30, .mostDelay = 80}},
        {"mobile", {.leastDelay = 80, .mostDelay = 500}},
        {"tram", {.leastDelay = 300, .mostDelay = 1'500, .stalls = 0.02, .cuts = 0.005}},
    };
    return lines;
}

int LineChances::nextDelay() {
    const int delay = between(_quality.leastDelay, _quality.mostDelay);
    return isOneOf(_quality.stalls) ? delay + between(SHORTEST_STALL, LONGEST_STALL) : delay;
}

bool LineChances::isOneOf(double share) {
    return share > 0 && _random() < share * double(std::mt19937::max());
}

int LineChances::between(int least, int most) {
    return least < most ? least + int(_random() % unsigned(most - least + 1)) : least;
}

} // namespace sandbox
