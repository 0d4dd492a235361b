/*
 * Stores keys with their numbers side by side and blends them for a given time. find() turns the
 * time into a key and a share of the way to the next one, and read() writes the numbers from that.
 * add() keeps the times sorted, which the binary search in find() depends on.
 */
#include "skeleton/Keys.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace skeleton {

using Kind = Easing::Kind;

namespace {

// A key counts as reached this much earlier: times that were added up fall short of it by their last digit.
constexpr double TOLERANCE = 1e-9;

double shareOfWay(const Easing& easing, double timeShare) {
    switch (easing.kind) {
    case Kind::LINEAR:
        return timeShare;
    case Kind::WAVE:
        // At a quarter of the time the half cosine gives 0.146; with a strength of 0.5 the result
        // lies midway between that and 0.25, at 0.198.
        return timeShare + ((1 - std::cos(std::numbers::pi * timeShare)) / 2 - timeShare) * easing.strength;
    case Kind::CURVE:
        for (const auto& curve : easing.curves)
            if (timeShare <= curve.endX())
                return curve.at(timeShare);
        return 1;
    case Kind::HOLD:
    case Kind::CURVE_OF_EACH_NUMBER:
        break;
    }
    return 0;
}

} // namespace

void Keys::add(double time, const double* numbers, Easing easing) {
    // A time before the last one is raised to it; of keys with the same time, find() takes the
    // last.
    _times.push_back(_times.empty() ? time : std::max(time, _times.back()));
    _numbers.insert(_numbers.end(), numbers, numbers + _width);
    _easings.push_back(std::move(easing));
}

void Keys::setClock(double slowness, double shift, double length) {
    if (slowness == 1 && shift == 0)
        return;
    _slowness = slowness;
    _shift = shift;
    _length = length;
}

std::optional<Keys::Moment> Keys::find(double time) const {
    if (_length > 0) {
        time = std::fmod(time / _slowness + _shift, _length);
        // fmod keeps the sign, so a negative shift needs one more length: -0.25 in a length of 1
        // becomes 0.75.
        if (time < 0)
            time += _length;
    }
    time += TOLERANCE;
    const auto next = std::upper_bound(_times.begin(), _times.end(), time);
    if (next == _times.begin())
        return std::nullopt;
    const auto key = size_t(next - _times.begin()) - 1;
    const auto& easing = _easings[key];
    if (next == _times.end() || easing.kind == Kind::HOLD)
        return Moment{key, 0, 0};
    const double timeShare = (time - _times[key]) / (*next - _times[key]);
    return Moment{key, timeShare, shareOfWay(easing, timeShare)};
}

void Keys::read(double time, double* numbers) const {
    const auto moment = find(time);
    if (!moment)
        return;
    const double* from = &_numbers[moment->key * _width];
    const double* to = from + _width;
    const auto& easing = _easings[moment->key];
    // The last key has a share of 0 and no numbers behind it, so "to" must not be read then.
    if (moment->timeShare == 0)
        std::copy(from, to, numbers);
    else if (easing.kind == Kind::CURVE_OF_EACH_NUMBER)
        for (size_t i = 0; i < _width; ++i)
            numbers[i] = easing.curves[i].at(moment->timeShare);
    else
        for (size_t i = 0; i < _width; ++i)
            numbers[i] = from[i] + (to[i] - from[i]) * moment->share;
}

} // namespace skeleton
