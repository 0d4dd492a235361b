#include "game/combat/speech/EmotionTimeTracker.h"

#include "game/dictionary/Texts.h"
#include "platform/Loop.h"

namespace game::combat {

namespace {

double now() {
    return double(platform::Loop::current().now()) / 1000;
}

} // namespace

EmotionTimeTracker::EmotionTimeTracker()
    : _limitPeriod(getParameterNumber("combat.chat_limit_period", 30)),
      _limit(getParameterInt("combat.chat_limit", 10)) {}

void EmotionTimeTracker::trackTime() {
    _showTimes.push_back(now());
}

bool EmotionTimeTracker::shouldBeMuted() {
    while (!_showTimes.empty() && now() - _showTimes.front() > _limitPeriod)
        _showTimes.pop_front();
    return int(_showTimes.size()) >= _limit;
}

} // namespace game::combat
