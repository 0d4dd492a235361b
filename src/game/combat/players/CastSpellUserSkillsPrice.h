#pragma once

#include "game/data/SkillStatData.h"
#include "toolkit/component/groups/HorizontalGroup.h"

#include <vector>

namespace game::combat {

/// What a spell takes from its caster: a sign and an amount for each skill.
class CastSpellUserSkillsPrice : public toolkit::HorizontalGroup {
public:
    void addPrices(const std::vector<data::SkillStatData>& prices);

protected:
    CastSpellUserSkillsPrice();
    void initInstance() override;
};

} // namespace game::combat
