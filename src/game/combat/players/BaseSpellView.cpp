#include "game/combat/players/BaseSpellView.h"

namespace game::combat {

void BaseSpellView::init(const std::shared_ptr<SpellModel>& spellModel) {
    _spellModel = spellModel;
    _spellModel->addEventListener(SpellModel::SPELL_CHANGED, {this, &BaseSpellView::handleSpellChanged});
    showView();
    updateUseIndicator();
}

void BaseSpellView::setActive(bool isActive) {
    _isActive = isActive;
    updateUseIndicator();
}

void BaseSpellView::setSelected(bool isSelected) {
    _isSelected = isSelected;
    updateUseIndicator();
}

void BaseSpellView::updateUseIndicator() {
    // An aimed spell is cast by a tap on the field.
    setUseIndicatorVisible(_isActive && _isSelected && isActiveState() && !_spellModel->fieldTemplateData());
}

} // namespace game::combat
