/*
 * Holds the places of the combat screen in one static map and turns a speaker's targets into the
 * names of such places. A scripted target has to go through convertTargetNameToPointName() before
 * getPointByName(), because the map is keyed by whatever names were set, and an unknown one gives
 * the fallback point.
 */
#include "game/combat/animation/CombatPoints.h"

namespace game::combat {

namespace {

constexpr display::Point UNKNOWN_POINT{100, 100};

struct Target {
    const char* name;
    const char* ofLeftActor;
    const char* ofRightActor;
};

// "me" is the actor's own side and "opp" the other: "oppC" becomes "rc" for the left player and
// "lc" for the right one.
constexpr Target TARGETS[] = {
    {CombatPoints::TARGET_ME_CENTER, CombatPoints::LEFT_PLAYER_CENTER, CombatPoints::RIGHT_PLAYER_CENTER},
    {CombatPoints::TARGET_ME_AVATAR, CombatPoints::LEFT_PLAYER_BOTTOM, CombatPoints::RIGHT_PLAYER_BOTTOM},
    {CombatPoints::TARGET_ME_SHIELD, CombatPoints::LEFT_PLAYER_SHIELD, CombatPoints::RIGHT_PLAYER_SHIELD},
    {CombatPoints::TARGET_OPP_CENTER, CombatPoints::RIGHT_PLAYER_CENTER, CombatPoints::LEFT_PLAYER_CENTER},
    {CombatPoints::TARGET_OPP_AVATAR, CombatPoints::RIGHT_PLAYER_BOTTOM, CombatPoints::LEFT_PLAYER_BOTTOM},
    {CombatPoints::TARGET_OPP_SHIELD, CombatPoints::RIGHT_PLAYER_SHIELD, CombatPoints::LEFT_PLAYER_SHIELD},
};

// std::less<> lets find() take a string_view without building a string.
std::map<std::string, display::Point, std::less<>>& points() {
    static std::map<std::string, display::Point, std::less<>> points;
    return points;
}

} // namespace

void CombatPoints::setPointByName(const std::string& name, display::Point point) {
    points()[name] = point;
}

display::Point CombatPoints::getPointByName(std::string_view name) {
    const auto known = points().find(name);
    return known == points().end() ? UNKNOWN_POINT : known->second;
}

// This is the live map, not a copy: later calls of setPointByName() show through the reference.
const std::map<std::string, display::Point, std::less<>>& CombatPoints::getAllPoints() {
    return points();
}

std::string CombatPoints::convertTargetNameToPointName(const std::string& target, bool actorIsLeftPlayer) {
    for (const auto& [name, ofLeftActor, ofRightActor] : TARGETS)
        if (target == name)
            return actorIsLeftPlayer ? ofLeftActor : ofRightActor;
    return target;
}

} // namespace game::combat
