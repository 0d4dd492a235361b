#pragma once

#include "game/combat/players/CombatSpellHint.h"
#include "game/combat/players/FieldTemplateHint.h"

namespace game::combat {

/// Tells of the spell that was tapped, beside the field, and offers to cast it or says why it can't be cast.
class CombatHintContainer : public toolkit::SimpleGroup {
public:
    static constexpr std::string_view SPELL_SELECTED_EVENT = "spellSelected";
    // From the hints; both bubble.
    static constexpr std::string_view CAST_BUTTON_TRIGGERED_EVENT = CombatSpellHint::CAST_BUTTON_TRIGGERED_EVENT;
    static constexpr std::string_view CLOSE_EVENT = BaseCombatSpellHint::CLOSE_EVENT;

    void showSpellTooltip(const std::shared_ptr<SpellModel>& spellModel);
    void hideSpellTooltip();
    /// What it shows: see `BaseCombatSpellHint`.
    bool hasBeenSeen() const { return _currentHint && _currentHint->hasBeenSeen(); }
    /// The player may act now.
    void setActionsAllowed(bool areAllowed);
    /// By its cross, and by taps beside it.
    void setCanBeClosed(bool canBeClosed);

    const std::shared_ptr<ui::SmallGreenTextButton>& castButton() const { return _spellHint->castButton(); }
    /// The one shown last.
    const std::shared_ptr<SpellModel>& spellModel() const { return _spellModel; }

protected:
    CombatHintContainer() = default;
    void initInstance() override;
    void createChildren() override;

private:
    void updateReason();

    std::shared_ptr<CombatSpellHint> _spellHint;
    std::shared_ptr<FieldTemplateHint> _fieldTemplateHint;
    std::shared_ptr<BaseCombatSpellHint> _currentHint;
    std::shared_ptr<SpellModel> _spellModel;
    bool _areActionsAllowed = false;
};

} // namespace game::combat
