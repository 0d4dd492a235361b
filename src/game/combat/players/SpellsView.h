#pragma once

#include "game/combat/players/ConsumableView.h"
#include "game/combat/players/PetView.h"
#include "game/combat/players/SpellView.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::combat {

class CombatGameModel;

/// All that the player can cast: his spells in a row, above them runes and elixirs. The pets stand elsewhere and belong
/// to it too.
///
/// It only tells what was tapped; the combat view decides what comes of it.
class SpellsView : public toolkit::VerticalGroup {
public:
    /// Data: `std::shared_ptr<BaseSpellView>`.
    static constexpr std::string_view SPELL_VIEW_CLICKED_EVENT = "spellViewClicked";

    /// Before the game starts.
    void setPets(const std::shared_ptr<PetView>& leftPlayerPet, const std::shared_ptr<PetView>& rightPlayerPet);
    void startGame(const std::shared_ptr<CombatGameModel>& gameModel);
    /// It fades and is gone.
    void endGame();

    /// The player may act now.
    void setActive(bool isActive);
    void deselectSpell();

    /// The slot of this number, from 1, closed ones too; null when there is none.
    std::shared_ptr<toolkit::SmartDisplayObjectContainer> getSpellView(int spellNum) const;
    const std::shared_ptr<toolkit::HorizontalGroup>& spellsGroup() const { return _spellsGroup; }

protected:
    SpellsView() = default;
    void initInstance() override;
    void createChildren() override;

private:
    void addSpells(const CombatGameModel& gameModel);
    void addLockedSlot();
    void addItems(const CombatGameModel& gameModel);
    void showPet(PetView& view, const std::shared_ptr<SpellModel>& pet);
    void init(BaseSpellView& view, const std::shared_ptr<SpellModel>& spell);
    void handleTriggered(platform::Event& event);

    std::shared_ptr<ui::GameImage> _bg;
    std::shared_ptr<toolkit::HorizontalGroup> _spellsGroup;
    std::shared_ptr<toolkit::HorizontalGroup> _itemsGroup;
    std::vector<std::shared_ptr<SpellView>> _spellViews;
    std::vector<std::shared_ptr<ConsumableView>> _elixirViews;
    std::shared_ptr<PetView> _leftPet;
    std::shared_ptr<PetView> _rightPet;
    bool _isActive = false;
};

} // namespace game::combat
