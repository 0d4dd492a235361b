/*
 * Makes and varies tracks of keys for movements that come back to where they began. swing()
 * samples a sine at its turning points and fits a curve between each two; scaled() changes the
 * size and delay of a finished track.
 */
#include "sandbox/content/moving/Motion.h"

#include <numbers>
#include <set>

namespace sandbox::content {

Track swing(double seconds, std::vector<double> amount, double late, int times) {
    constexpr double TURN = 2 * std::numbers::pi;
    const auto place = [&](double part) { return std::sin(TURN * (part - late)) + std::sin(TURN * late); };
    const auto speed = [&](double part) { return TURN * std::cos(TURN * (part - late)); };

    // Keys at the turning points, since no curve of a key goes there and back.
    std::set<double> parts{0, double(times)};
    // Starts one turn early, since with a large `late` a turning point before the first regular
    // one falls inside. Those within 0.01 of an end are left out.
    for (int turn = 0; turn <= 2 * times + 1; ++turn) {
        const double part = late + 0.25 + 0.5 * (turn - 1);
        if (part > 0.01 && part < times - 0.01)
            parts.insert(part);
    }
    Track track;
    for (auto it = parts.begin(); it != parts.end(); ++it) {
        Key key{*it / times * seconds, amount, LINEAR};
        for (double& value : key.values)
            value *= place(*it);
        if (const auto next = std::next(it); next != parts.end()) {
            const double way = place(*next) - place(*it);
            const double third = (*next - *it) / 3;
            // Control points at thirds keep the sine's speed at both keys. Without lag the first
            // quarter has y1 = 6.28 * 0.083 / 1 = 0.52 and y2 = 1. With hardly any way to go, the
            // key stays linear.
            if (std::abs(way) > 1e-6)
                key.ease = {1 / 3.0, speed(*it) * third / way, 2 / 3.0, 1 - speed(*next) * third / way};
        }
        track.push_back(std::move(key));
    }
    return track;
}

// The track must not be empty. The delay shrinks towards the end, so keys keep their order while
// `late` is shorter than the track: with an end of 2 and a delay of 0.2, a key at 0.5 moves to
// 0.65.
Track scaled(Track track, double factor, double late) {
    const double end = track.back().time;
    for (size_t i = 0; i < track.size(); ++i) {
        for (double& value : track[i].values)
            value *= factor;
        if (i > 0 && i + 1 < track.size()) // The ends stay: there the state meets others.
            track[i].time += late * (1 - track[i].time / end);
    }
    return track;
}

} // namespace sandbox::content
