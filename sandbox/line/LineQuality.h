#pragma once

#include <map>
#include <random>
#include <string>

namespace sandbox {

/// What a line does to all that a host sends over it.
struct LineQuality {
    int leastDelay = 0; ///< In milliseconds: what an answer takes to come, from its question on.
    int mostDelay = 0;
    double stalls = 0; ///< So many of all answers take some seconds more.
    double cuts = 0;   ///< With so many of them the line breaks.

    /// "near": this machine. "home": a good wireless one. "mobile": a phone outdoors. "tram": a phone on its way.
    static const std::map<std::string, LineQuality, std::less<>>& all();
};

/// How each of them fares that go over such a line, the same for each seed.
class LineChances {
public:
    explicit LineChances(LineQuality quality = {}, unsigned seed = 1) : _quality(quality), _random(seed) {}

    /// Until the next one arrives, in milliseconds.
    int nextDelay();
    /// The line breaks, and the next one is lost.
    bool isNextLost() { return isOneOf(_quality.cuts); }

private:
    bool isOneOf(double share);
    int between(int least, int most);

    LineQuality _quality;
    std::mt19937 _random;
};

} // namespace sandbox
