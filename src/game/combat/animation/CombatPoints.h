#pragma once

#include "display/Geometry.h"

#include <map>
#include <string>
#include <string_view>

namespace game::combat {

/// The named places of the combat screen, in the coordinates of the combat view. The view sets them whenever its layout
/// has settled; animations, bubbles and emotions are placed by name.
class CombatPoints {
public:
    CombatPoints() = delete;

    static constexpr const char* LEFT_PLAYER_BOTTOM = "la";
    static constexpr const char* LEFT_PLAYER_CENTER = "lc";
    static constexpr const char* LEFT_PLAYER_TOP = "lt";
    static constexpr const char* LEFT_PLAYER_SHIELD = "ls";
    static constexpr const char* RIGHT_PLAYER_BOTTOM = "ra";
    static constexpr const char* RIGHT_PLAYER_CENTER = "rc";
    static constexpr const char* RIGHT_PLAYER_TOP = "rt";
    static constexpr const char* RIGHT_PLAYER_SHIELD = "rs";
    static constexpr const char* FIELD = "f";
    static constexpr const char* SPELLS = "spells";
    static constexpr const char* SPELL_1 = "spell1";
    static constexpr const char* SPELL_2 = "spell2";
    static constexpr const char* SPELL_3 = "spell3";
    static constexpr const char* SPELL_4 = "spell4";
    static constexpr const char* SPELL_5 = "spell5";

    // Targets of scripted messages: as seen by the player who speaks.
    static constexpr const char* TARGET_ME_CENTER = "meC";
    static constexpr const char* TARGET_ME_AVATAR = "meB";
    static constexpr const char* TARGET_ME_SHIELD = "meShield";
    static constexpr const char* TARGET_OPP_CENTER = "oppC";
    static constexpr const char* TARGET_OPP_AVATAR = "oppB";
    static constexpr const char* TARGET_OPP_SHIELD = "oppShield";

    static void setPointByName(const std::string& name, display::Point point);
    /// (100, 100) for a name that was never set: whatever is placed there can at least be seen.
    static display::Point getPointByName(std::string_view name);
    static const std::map<std::string, display::Point, std::less<>>& getAllPoints();
    /// The point's name for a speaker's target; names of points stay as they are.
    static std::string convertTargetNameToPointName(const std::string& target, bool actorIsLeftPlayer);
};

} // namespace game::combat
