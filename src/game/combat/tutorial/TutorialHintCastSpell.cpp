#include "game/combat/tutorial/TutorialHintCastSpell.h"

#include "game/combat/players/SpellView.h"

namespace game::combat {

void TutorialHintCastSpell::teach() {
    parameters().require(2);
    say();
    const int spellNum = parameters().number(1, 1, 5);
    const auto spell = std::dynamic_pointer_cast<SpellView>(combatView().spellsView()->getSpellView(spellNum));
    if (!spell)
        parameters().fail("Can not find spell view for spellNum = " + std::to_string(spellNum) + ". Is it locked?");

    const auto& hintContainer = combatView().combatHintContainer();
    hintContainer->setCanBeClosed(false);
    hintContainer->addEventListener(
        CombatHintContainer::SPELL_SELECTED_EVENT, {this, &TutorialHintCastSpell::handleSpellSelected});
    swapper().bringObjectToFront(spell);
    _pointer = addPointer<HintPointerTap>();
    _pointer->startAnimationObject(*spell->spellImage(), true);
}

void TutorialHintCastSpell::handleSpellSelected() {
    combatView().combatHintContainer()->removeEventListener(
        CombatHintContainer::SPELL_SELECTED_EVENT, {this, &TutorialHintCastSpell::handleSpellSelected});
    attempt({this, &TutorialHintCastSpell::teachToCast});
}

void TutorialHintCastSpell::teachToCast() {
    const auto& hintContainer = combatView().combatHintContainer();
    if (hintContainer->spellModel()->state() != SpellModel::STATE_ACTIVE) {
        finish(); // He has cast it, say, and begun the program anew: its window tells why he can't.
        return;
    }
    text().setVisible(false);
    swapper().returnObjectsBack();
    combatView().updateSize();
    swapper().bringObjectToFront(hintContainer);

    // The combat view hears of the cast before we do.
    if (!hintContainer->spellModel()->fieldTemplateData()) {
        _pointer->startAnimationObject(*hintContainer->castButton());
        hintContainer->addEventListener(
            CombatHintContainer::CAST_BUTTON_TRIGGERED_EVENT, {this, &TutorialHintCastSpell::finish});
        return;
    }
    parameters().requireAll(" for spell with field effect");
    const Position target{parameters().number(2, 0, 5), parameters().number(3, 0, 5)};
    const auto& field = combatView().fieldView();
    swapper().bringObjectToFront(field);
    combatView().fieldTemplates()->setTutorialPosition(target);
    if (const auto cell = field->cells().getCellView(target))
        _pointer->startAnimationObject(*cell);
    combatView().fieldTemplates()->addEventListener(
        FieldTemplatesManager::TEMPLATE_POINTED_EVENT, {this, &TutorialHintCastSpell::finish});
}

void TutorialHintCastSpell::destroy() {
    combatView().combatHintContainer()->setCanBeClosed(true);
    combatView().fieldTemplates()->resetTutorialPosition();
    TutorialHint::destroy();
}

} // namespace game::combat
