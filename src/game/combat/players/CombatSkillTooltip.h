#pragma once

#include "game/combat/model/CombatSkills.h"
#include "game/ui/tooltips/BaseTooltip.h"
#include "game/ui/tooltips/TooltipTitle.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::combat {

struct CombatSkillTooltipData {
    int userSkillId;
    int cellId = 0; ///< The stones that feed it; 0: none do.
};

/// What a value of a duelist means, and which stones of the field change it. Its data is a `CombatSkillTooltipData`.
class CombatSkillTooltip : public ui::BaseTooltip {
public:
    static constexpr CombatSkillTooltipData HEALTH{CombatSkills::HEALTH, 5};
    static constexpr CombatSkillTooltipData MANA{CombatSkills::MANA, 1};
    static constexpr CombatSkillTooltipData SHIELD{CombatSkills::SHIELD, 3};
    static constexpr CombatSkillTooltipData SPLASHES{CombatSkills::SPLASHES, 2};
    static constexpr CombatSkillTooltipData ATTACK{CombatSkills::ATTACK, 4};
    static constexpr CombatSkillTooltipData HEALING{CombatSkills::HEALING, 5};
    static constexpr CombatSkillTooltipData WILL{CombatSkills::WILL};

    void setData(const std::any& data) override;

protected:
    CombatSkillTooltip() = default;
    void createChildren() override;

private:
    std::shared_ptr<ui::TooltipTitle> _title;
    std::shared_ptr<ui::GameTextField> _skillDescriptionField;
    std::shared_ptr<toolkit::HorizontalGroup> _cellRow;
    std::shared_ptr<toolkit::SmartImage> _cellIcon;
    std::shared_ptr<ui::GameTextField> _cellDescriptionField;
};

} // namespace game::combat
