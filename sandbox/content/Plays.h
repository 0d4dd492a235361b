#pragma once

#include "sandbox/content/Recipes.h"
#include "sandbox/content/moving/Formats.h"

namespace sandbox::content {

/// What a line of animations.list tells, and the lines below it that begin with "+".
struct Script {
    Words words;
    std::vector<Words> parts{};
};

/// All animations of the game come from these, as all pictures come from recipes.
struct Play {
    std::function<Files(const Script&)> make;
    std::string file{}; ///< Where it stands: animations are made anew when this changes.
};
using Plays = std::map<std::string, Play>;

void addFigures(Plays& plays);
void addEffects(Plays& plays);

const Plays& allPlays();

/// The archive of a puppet: "bones" or "armature" says as which editor's.
Files perform(const Puppet& puppet, const std::string& format);

} // namespace sandbox::content
