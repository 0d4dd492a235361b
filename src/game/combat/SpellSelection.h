#pragma once

#include "game/combat/field/FieldTemplatesManager.h"
#include "game/combat/players/BaseSpellView.h"
#include "game/combat/players/CombatHintContainer.h"
#include "game/combat/players/SpellsView.h"

namespace game::combat {

class CombatRequester;

/// The way of the player's spell from the first tap to the server: it is chosen, told of, aimed if it needs an aim, and
/// cast. What the cast does is shown later, when the server tells it.
class SpellSelection : public platform::Object {
public:
    /// The player may cast now.
    void setActionsAllowed(bool areAllowed);
    /// The spell, its hint and its aim are given up.
    void deselect();

protected:
    SpellSelection(std::shared_ptr<CombatRequester> requester, std::shared_ptr<SpellsView> spellsView,
        std::shared_ptr<CombatHintContainer> hintContainer, std::shared_ptr<FieldTemplatesManager> fieldTemplates,
        std::shared_ptr<CombatField> field);
    void initInstance() override;

private:
    void handleSpellViewClicked(platform::Event& event);
    void handleTemplatePointed(platform::Event& event);
    void handleCastButton();
    void select(BaseSpellView& spellView);
    void updateTemplate();
    bool canCast() const;
    void cast(Position position = {});

    std::shared_ptr<CombatRequester> _requester;
    std::shared_ptr<SpellsView> _spellsView;
    std::shared_ptr<CombatHintContainer> _hintContainer;
    std::shared_ptr<FieldTemplatesManager> _fieldTemplates;
    std::shared_ptr<CombatField> _field;
    std::shared_ptr<SpellModel> _spell;
    bool _areActionsAllowed = false;
    double _petRestsUntil = 0;
};

} // namespace game::combat
