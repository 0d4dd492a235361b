#include "game/combat/SpellSelection.h"

#include "display/FrameClock.h"
#include "game/combat/model/CombatRequester.h"
#include "game/combat/model/SpellModel.h"

namespace game::combat {

using display::FrameClock;

namespace {

constexpr double PET_RESTS = 1;

} // namespace

SpellSelection::SpellSelection(std::shared_ptr<CombatRequester> requester, std::shared_ptr<SpellsView> spellsView,
    std::shared_ptr<CombatHintContainer> hintContainer, std::shared_ptr<FieldTemplatesManager> fieldTemplates,
    std::shared_ptr<CombatField> field)
    : _requester(std::move(requester)), _spellsView(std::move(spellsView)), _hintContainer(std::move(hintContainer)),
      _fieldTemplates(std::move(fieldTemplates)), _field(std::move(field)) {}

void SpellSelection::initInstance() {
    _spellsView->addEventListener(
        SpellsView::SPELL_VIEW_CLICKED_EVENT, {this, &SpellSelection::handleSpellViewClicked});
    _hintContainer->addEventListener(
        CombatHintContainer::CAST_BUTTON_TRIGGERED_EVENT, {this, &SpellSelection::handleCastButton});
    _hintContainer->addEventListener(CombatHintContainer::CLOSE_EVENT, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        deselect();
    }));
    _fieldTemplates->addEventListener(
        FieldTemplatesManager::TEMPLATE_POINTED_EVENT, {this, &SpellSelection::handleTemplatePointed});
    _fieldTemplates->addEventListener(
        FieldTemplatesManager::TEMPLATE_CANCELED_EVENT, {this, &SpellSelection::deselect});
}

void SpellSelection::setActionsAllowed(bool areAllowed) {
    _areActionsAllowed = areAllowed;
    if (_spell && _spell->fieldTemplateData())
        updateTemplate();
}

void SpellSelection::handleSpellViewClicked(platform::Event& event) {
    const auto spellView = *event.data<std::shared_ptr<BaseSpellView>>();
    if (FrameClock::game().time() < _petRestsUntil && dynamic_cast<const PetView*>(spellView.get()))
        return;
    if (spellView->spellModel() != _spell)
        select(*spellView);
    else if (!_hintContainer->hasBeenSeen())
        return; // The second of two quick taps.
    else if (canCast() && !_spell->fieldTemplateData())
        cast();
    else
        deselect();
}

void SpellSelection::select(BaseSpellView& spellView) {
    deselect(); // The marks of another one's aim go too.
    spellView.setSelected(true);
    _spell = spellView.spellModel();
    _hintContainer->showSpellTooltip(_spell);
    updateTemplate();
}

void SpellSelection::deselect() {
    if (isDisposed())
        return;
    _spellsView->deselectSpell();
    _spell = nullptr;
    _fieldTemplates->hideTemplate();
    _hintContainer->hideSpellTooltip();
}

void SpellSelection::updateTemplate() {
    if (canCast() && _spell->fieldTemplateData())
        _fieldTemplates->showTemplate(*_spell->fieldTemplateData());
    else
        _fieldTemplates->hideTemplate();
}

bool SpellSelection::canCast() const {
    return _areActionsAllowed && _spell && _spell->isLeftPlayer() && _spell->state() == SpellModel::STATE_ACTIVE;
}

void SpellSelection::handleTemplatePointed(platform::Event& event) {
    if (!_spell)
        return;
    if (!canCast()) {
        deselect();
        return;
    }
    cast(*event.data<Position>());
    _field->hideHint();
}

void SpellSelection::handleCastButton() {
    // The pet stands below this button: whoever taps there once too often does not mean it.
    _petRestsUntil = FrameClock::game().time() + PET_RESTS;
    if (canCast())
        cast();
    else
        deselect();
}

void SpellSelection::cast(Position position) {
    // Until the server has answered, no other one can be tapped.
    _spellsView->setTouchable(false);
    const auto allowTouches = [this] { _spellsView->setTouchable(true); };
    _requester->castSpell(_spell->spellKey(), position, {this, allowTouches}, {this, allowTouches});
    deselect();
}

} // namespace game::combat
