#pragma once

#include "game/data/SpellsUtils.h"
#include "game/ui/cards/Card3D.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::screens {

/// The card of an avatar's spell. A new one lies there as if the player did not have it yet, until it is turned.
class AvatarSpellCardButton : public toolkit::ButtonComponent {
public:
    /// Turns it once; what comes out of the turn is the card that the player has now.
    void animate(platform::Callback<void()> completeCallback = {});

protected:
    AvatarSpellCardButton(const data::AvatarSpellData& spellData, bool isNew) : _spellData(spellData), _isNew(isNew) {}
    void createChildren() override;
    void handleTriggered() override;

private:
    data::AvatarSpellData _spellData;
    bool _isNew;
    std::shared_ptr<ui::Card3D> _card;
};

} // namespace game::screens
