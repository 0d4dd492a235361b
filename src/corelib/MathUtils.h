#pragma once

namespace corelib {

class MathUtils {
public:
    /// Neither is clamped.
    static double lerp(double min, double max, double progress) { return min + (max - min) * progress; }
    static double inverseLerp(double min, double max, double value) {
        return max == min ? 0 : (value - min) / (max - min);
    }

    /// To so many decimal places; halves go upward.
    static double floatRound(double value, double places);
    static double floatFloor(double value, double places);
    /// A whole number between two whole bounds, both included.
    static double randRange(double min, double max);
    /// Real, at least 0 and below 1.
    static double random();
    /// 0 counts as one.
    static bool isPowerOfTwo(int value) { return (unsigned(value) & (unsigned(value) - 1)) == 0; }
};

} // namespace corelib
