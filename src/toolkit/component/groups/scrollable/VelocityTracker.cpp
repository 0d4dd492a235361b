#include "toolkit/component/groups/scrollable/VelocityTracker.h"

#include <algorithm>
#include <cmath>

namespace toolkit {

namespace {

constexpr double NOTHING = 0.0001;

} // namespace

void VelocityTracker::addPoint(double time, double position) {
    const auto begin = _points.begin();
    const auto end = begin + ptrdiff_t(_count);
    auto kept = std::find_if(begin, end, [&](const Point& point) { return point.time >= time - LONGEST_TIME; });
    if (kept == begin && _count == POSITIONS_COUNT)
        ++kept;
    _count = size_t(std::move(kept, end, begin) - begin);
    _points[_count++] = {time, position};
}

double VelocityTracker::getVelocity(double now) const {
    if (_count == 0 || _points[_count - 1].time < now - LONGEST_TIME)
        return 0;
    // A finger that lifts rolls a little: its last place says less than those before.
    const size_t count = _count > 3 ? _count - 1 : _count;
    const Point& first = _points[0];
    double velocity = 0;
    for (size_t i = 1; i < count; ++i) {
        const double seconds = _points[i].time - first.time;
        if (std::abs(seconds) <= NOTHING)
            continue;
        const double sinceFirst = (_points[i].position - first.position) / seconds;
        velocity = std::abs(velocity) <= NOTHING ? sinceFirst : (velocity + sinceFirst) / 2;
    }
    return velocity;
}

} // namespace toolkit
