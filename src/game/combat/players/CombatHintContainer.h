#pragma once

#include "game/ui/buttons/SmallGreenButton.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

class SpellModel;

/// Tells of the spell that was tapped, beside the field, and offers to cast it or says why it can't be cast.
class CombatHintContainer : public toolkit::SimpleGroup {
public:
    static constexpr std::string_view SPELL_SELECTED_EVENT = "spellSelected";
    // From the hints; both bubble.
    static constexpr std::string_view CAST_BUTTON_TRIGGERED_EVENT = "castButtonTriggered";
    static constexpr std::string_view CLOSE_EVENT = "close";

    void showSpellTooltip(const std::shared_ptr<SpellModel>& spellModel);
    void hideSpellTooltip();
    /// The player may act now.
    void setActionsAllowed(bool areAllowed);
    /// By its cross, and by taps beside it.
    void setCanBeClosed(bool canBeClosed);

    const std::shared_ptr<ui::SmallGreenTextButton>& castButton() const { return _castButton; }
    /// The one shown last.
    const std::shared_ptr<SpellModel>& spellModel() const { return _spellModel; }

protected:
    CombatHintContainer() = default;
    void createChildren() override;

private:
    std::shared_ptr<ui::SmallGreenTextButton> _castButton;
    std::shared_ptr<SpellModel> _spellModel;
};

} // namespace game::combat
