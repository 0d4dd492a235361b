#include "game/combat/speech/CombatEmotionsOpponent.h"

namespace game::combat {

void CombatEmotionsOpponent::createChildren() {
    ButtonComponent::createChildren();
    _icon = add<ui::GameImage>("combat.emotions.not_muted");
}

void CombatEmotionsOpponent::handleTriggered() {
    ButtonComponent::handleTriggered();
    _isMuted = !_isMuted;
    _icon->setTextureKey(_isMuted ? "combat.emotions.muted" : "combat.emotions.not_muted");
    _muted(_isMuted);
}

} // namespace game::combat
