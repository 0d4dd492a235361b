#pragma once

#include <array>
#include <cstddef>

namespace toolkit {

/// Tells how fast a finger was when it left, from its last few places.
class VelocityTracker {
public:
    void reset() { _count = 0; }
    /// Seconds, never going back.
    void addPoint(double time, double position);
    /// Pixels a second; 0 when the finger had been resting.
    double getVelocity(double now) const;

private:
    static constexpr size_t POSITIONS_COUNT = 10;
    static constexpr double LONGEST_TIME = 0.1;

    struct Point {
        double time;
        double position;
    };

    std::array<Point, POSITIONS_COUNT> _points{}; ///< The oldest first.
    size_t _count = 0;
};

} // namespace toolkit
