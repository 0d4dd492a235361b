#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// The player's button for emotions, with the list that it opens.
class CombatEmotionsPlayer : public toolkit::SimpleGroup {
protected:
    CombatEmotionsPlayer() = default;
};

} // namespace game::combat
