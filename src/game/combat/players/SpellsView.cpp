#include "game/combat/players/SpellsView.h"

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

void SpellsView::createChildren() {
    VerticalGroup::createChildren();
    setSize(486, 182);
    const auto box = add<toolkit::SimpleGroup>();
    _bg = box->add<ui::GameImage>("combat.spells_bg");
    _spellsGroup = box->add<toolkit::HorizontalGroup>(16);
    _spellsGroup->place(toolkit::Anchor::TOP, {.top = 14});
}

void SpellsView::setPets(const std::shared_ptr<PetView>&, const std::shared_ptr<PetView>&) {}

void SpellsView::startGame(const std::shared_ptr<CombatGameModel>&) {}

void SpellsView::endGame() {
    removeFromParent(true);
}

void SpellsView::setActive(bool isActive) {
    _isActive = isActive;
}

void SpellsView::deselectSpell() {}

std::shared_ptr<toolkit::SmartDisplayObjectContainer> SpellsView::getSpellView(int spellNum) const {
    if (spellNum < 1 || spellNum > _spellsGroup->childCount())
        return nullptr;
    return std::static_pointer_cast<toolkit::SmartDisplayObjectContainer>(_spellsGroup->childAt(spellNum - 1));
}

} // namespace game::combat
