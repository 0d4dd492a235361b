#include "game/combat/players/CombatHintContainer.h"

namespace game::combat {

using toolkit::Anchor;

namespace {

/// The duel is drawn larger, the hints are not.
constexpr double SCALE = 5.0 / 7;
/// So that hints stand beside the field, over the one whose spell it is.
constexpr double WIDTH = 1160;

} // namespace

void CombatHintContainer::initInstance() {
    SimpleGroup::initInstance();
    setScale(SCALE);
    setWidth(WIDTH);
}

void CombatHintContainer::createChildren() {
    SimpleGroup::createChildren();
    _spellHint = add<CombatSpellHint>();
    _fieldTemplateHint = add<FieldTemplateHint>();
}

void CombatHintContainer::showSpellTooltip(const std::shared_ptr<SpellModel>& spellModel) {
    const platform::EventHandler spellChanged{this, &CombatHintContainer::updateReason};
    if (_spellModel)
        _spellModel->removeEventListener(SpellModel::SPELL_CHANGED, spellChanged);
    hideSpellTooltip();
    _spellModel = spellModel;
    if (_spellModel->fieldTemplateData())
        _currentHint = _fieldTemplateHint;
    else
        _currentHint = _spellHint;
    _currentHint->place(_spellModel->isLeftPlayer() ? Anchor::LEFT : Anchor::RIGHT);
    _currentHint->showSpell(*_spellModel);
    updateReason();
    _spellModel->addEventListener(SpellModel::SPELL_CHANGED, spellChanged);
    dispatchEventWith(SPELL_SELECTED_EVENT);
}

void CombatHintContainer::hideSpellTooltip() {
    _spellHint->hide();
    _fieldTemplateHint->hide();
}

void CombatHintContainer::setActionsAllowed(bool areAllowed) {
    _areActionsAllowed = areAllowed;
    updateReason();
}

void CombatHintContainer::setCanBeClosed(bool canBeClosed) {
    _spellHint->setCanBeClosed(canBeClosed);
    _fieldTemplateHint->setCanBeClosed(canBeClosed);
}

void CombatHintContainer::updateReason() {
    if (!_spellModel)
        return;
    const auto& spell = *_spellModel;
    if (spell.type() == SpellModel::TYPE_RIGHT_PLAYER_PET)
        _currentHint->showError("combat.spell.opponent_pet");
    else if (spell.type() == SpellModel::TYPE_RUNE)
        _currentHint->showError("combat.spell.rune_active");
    else if (spell.state() == SpellModel::STATE_ACTIVE && _areActionsAllowed)
        _currentHint->hideError();
    else if (spell.state() == SpellModel::STATE_ACTIVE)
        _currentHint->showError("combat.spell.opponent_turn");
    else if (spell.state() == SpellModel::STATE_NOT_ENOUGH_USER_SKILLS)
        _currentHint->showErrorNotEnoughSkill(spell.notEnoughUserSkillId(), spell.requiredSkillCount());
    else if (spell.state() == SpellModel::STATE_COOLDOWN)
        _currentHint->showErrorCooldown(spell.cooldownTurnsLeft());
    else
        _currentHint->showError("combat.spell.out_of_bounds");
}

} // namespace game::combat
