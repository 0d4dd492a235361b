/*
 * Plays sound effects by key and drops a repeat that comes less than 0.08 seconds after the same
 * key was last played.
 */
#include "game/combat/animation/CombatSounds.h"

#include "display/FrameClock.h"
#include "game/audio/SoundsManager.h"

#include <cmath>
#include <map>

namespace game::combat {

namespace {

constexpr double AT_ONCE_SECONDS = 0.08;

} // namespace

void CombatSounds::play(const std::string& soundKey) {
    static std::map<std::string, double> lastPlayed; // By the frame clock, which a new session leaves running.
    if (soundKey.empty())
        return;
    const double now = display::FrameClock::game().time();
    const auto last = lastPlayed.find(soundKey);
    if (last != lastPlayed.end() && std::abs(now - last->second) < AT_ONCE_SECONDS)
        return;
    // Dropped calls do not move the time on: of calls at 0, 0.05 and 0.1 seconds, the first and
    // third are heard.
    lastPlayed[soundKey] = now;
    audio::SoundsManager::getInstance().playSoundEffect(soundKey);
}

} // namespace game::combat
