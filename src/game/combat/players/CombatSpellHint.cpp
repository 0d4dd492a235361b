#include "game/combat/players/CombatSpellHint.h"

#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

void CombatSpellHint::createChildren() {
    BaseCombatSpellHint::createChildren();
    _icon = picture->add<toolkit::SmartImage>();
    _icon->center();
    _castButton = offer->add<ui::SmallGreenTextButton>();
    _castButton->setTextKey("combat.spell.cast");
    _castButton->addEventListener(ui::SmallGreenTextButton::TRIGGERED,
        {this, [this] {
             if (hasBeenSeen()) // It lies over the pet, which the first tap may have meant.
                 dispatchEventWith(CAST_BUTTON_TRIGGERED_EVENT, true);
         }});
}

void CombatSpellHint::showSpell(const SpellModel& spell) {
    BaseCombatSpellHint::showSpell(spell);
    title->setText(spell.spellDic()->title());
    description->setText(spell.spellDic()->description());
    _icon->setTexture(ui::textureOfLink(spell.spellDic()->small_icon()));
}

void CombatSpellHint::setErrorVisible(bool isVisible) {
    BaseCombatSpellHint::setErrorVisible(isVisible);
    offer->setVisible(!isVisible);
}

} // namespace game::combat
