#pragma once

#include "game/combat/players/BaseCombatSpellHint.h"
#include "game/ui/buttons/SmallGreenButton.h"

namespace game::combat {

/// Tells of a spell that needs no aim, and casts it.
class CombatSpellHint : public BaseCombatSpellHint {
public:
    /// Bubbles. Whether anything is cast, others decide.
    static constexpr std::string_view CAST_BUTTON_TRIGGERED_EVENT = "castButtonTriggered";

    void showSpell(const SpellModel& spell) override;
    const std::shared_ptr<ui::SmallGreenTextButton>& castButton() const { return _castButton; }

protected:
    CombatSpellHint() = default;
    void createChildren() override;
    void setErrorVisible(bool isVisible) override;

private:
    std::shared_ptr<toolkit::SmartImage> _icon;
    std::shared_ptr<ui::SmallGreenTextButton> _castButton;
};

} // namespace game::combat
