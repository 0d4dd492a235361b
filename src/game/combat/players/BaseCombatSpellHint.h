#pragma once

#include "display/TouchEvent.h"
#include "game/combat/model/SpellModel.h"
#include "game/combat/players/SpellHintError.h"
#include "game/ui/buttons/CloseButton.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// The panel beside the field that tells of a spell. Either it offers what can be done with the spell, or it says why
/// that can't be done now. Its cross closes it; taps beside it do, too, where that is wanted.
class BaseCombatSpellHint : public toolkit::SimpleGroup {
public:
    /// Bubbles: the player has had enough of it.
    static constexpr std::string_view CLOSE_EVENT = "close";

    virtual void showSpell(const SpellModel& spell);
    void hide();
    /// False while it is so new that a tap may still be the second of two quick ones. Nobody has read it yet.
    bool hasBeenSeen() const;

    void showError(const std::string& textKey);
    void showErrorNotEnoughSkill(int skillId, int count);
    void showErrorCooldown(int turnsLeft);
    void hideError() { setErrorVisible(false); }

    /// By its cross, and by taps beside it.
    void setCanBeClosed(bool canBeClosed);

protected:
    BaseCombatSpellHint() = default;
    void initInstance() override;
    void createChildren() override;

    virtual void setErrorVisible(bool isVisible) { error->setVisible(isVisible); }

    bool closeOnClickOutside = true;
    std::shared_ptr<ui::GameTextField> title;
    std::shared_ptr<ui::GameTextField> description;
    /// The room that the texts leave.
    std::shared_ptr<toolkit::SimpleGroup> picture;
    /// Below it, what can be done.
    std::shared_ptr<toolkit::SimpleGroup> offer;
    std::shared_ptr<SpellHintError> error;

private:
    void handleStageTouch(const display::TouchEvent& event);
    void handleCloseTriggered(platform::Event& event);

    std::shared_ptr<ui::CloseButton> _closeButton;
    double _showTime = 0;
    bool _canBeClosed = false;
    bool _isTouchedDown = false; ///< A touch began beside it.
};

} // namespace game::combat
