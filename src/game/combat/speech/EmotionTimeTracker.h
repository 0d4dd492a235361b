#pragma once

#include <deque>

namespace game::combat {

/// Who sends too many emotions in a while has to rest.
class EmotionTimeTracker {
public:
    EmotionTimeTracker();

    /// The player has sent one now.
    void trackTime();
    bool shouldBeMuted();

private:
    double _limitPeriod;
    int _limit;
    std::deque<double> _showTimes; ///< In seconds, the oldest first.
};

} // namespace game::combat
