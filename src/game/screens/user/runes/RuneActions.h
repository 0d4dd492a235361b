#pragma once

#include "game/core/ResourcesData.h"
#include "game/data/SelectedRuneData.h"

#include <string>

namespace game::screens {

/// What can be done with a rune, in the order in which it is offered.
enum class RuneAction { UPGRADE, UPGRADE_GUARANTEED, UNEQUIP, DESTROY };

struct RuneActions {
    static constexpr RuneAction ALL[] = {
        RuneAction::UPGRADE, RuneAction::UPGRADE_GUARANTEED, RuneAction::UNEQUIP, RuneAction::DESTROY};

    /// Of its name; its description and its button have longer keys that begin like this one.
    static std::string textKey(RuneAction action);
    static bool isPossible(RuneAction action, const data::SelectedRuneData& rune);
    /// What is left of a rune that is destroyed.
    static core::ResourcesData getBreakingReward(const data::ItemData& rune);
};

} // namespace game::screens
