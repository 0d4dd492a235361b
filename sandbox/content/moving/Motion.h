#pragma once

#include <cmath>
#include <vector>

namespace sandbox::content {

/// How a value goes from one key to the next: along a curve from (0, 0) to (1, 1) with two control points.
struct Ease {
    double x1 = 0;
    double y1 = 0;
    double x2 = 1;
    double y2 = 1;

    bool isStep() const { return x1 < 0; }
    bool isLinear() const { return x1 == y1 && x2 == y2 && !isStep(); }
};
constexpr Ease LINEAR{0, 0, 1, 1};
constexpr Ease SMOOTH{0.36, 0, 0.64, 1}; ///< As a pendulum between its turns.
constexpr Ease LEAVE{0.5, 0, 0.9, 0.6};  ///< Slow, then fast.
constexpr Ease ARRIVE{0.1, 0.5, 0.4, 1}; ///< Fast, then slow.
constexpr Ease STEP{-1, 0, 0, 0};        ///< Stays until the next key.

struct Key {
    double time;
    std::vector<double> values;
    Ease ease = SMOOTH;
};
/// Begins at 0 and ends with its state.
using Track = std::vector<Key>;

/// Swings to both sides, `amount` each, so many times in `seconds`; `late` is the part of a swing that it lags behind.
/// Begins and ends at 0, where the setup pose has it, so that any state can follow.
Track swing(double seconds, std::vector<double> amount, double late = 0, int times = 1);

/// The same values over the course of a state, each so many times as large.
Track scaled(Track track, double factor, double late = 0);

} // namespace sandbox::content
