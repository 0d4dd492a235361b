#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

class CombatField;
class CombatHintContainer;
class PlayersView;
class SpellsView;

/// All of a duel on the screen: the field between the two players, the player's spells, and what happens above them.
/// The combat's controller plays its actions into it, one after the other.
///
/// Made by the combat screen. Follows the state of the current combat and fills itself when the game starts.
class CombatView : public toolkit::SimpleGroup {
public:
    static constexpr int WIDTH = 1000;
    static constexpr int HEIGHT = 768;

    // Null before the game starts.
    const std::shared_ptr<CombatField>& fieldView() const { return _fieldView; }
    const std::shared_ptr<PlayersView>& playersView() const { return _playersView; }
    const std::shared_ptr<SpellsView>& spellsView() const { return _spellsView; }
    const std::shared_ptr<CombatHintContainer>& combatHintContainer() const { return _combatHintContainer; }

    /// The player wants to see no emotions of his opponent.
    bool isOpponentMuted() const { return _isOpponentMuted; }
    void setOpponentMuted(bool isMuted) { _isOpponentMuted = isMuted; }
    void showEmotion(bool isLeftPlayer, int emotionId);

    void deselectSpell();

protected:
    CombatView() = default;
    void createChildren() override;

private:
    std::shared_ptr<CombatField> _fieldView;
    std::shared_ptr<PlayersView> _playersView;
    std::shared_ptr<SpellsView> _spellsView;
    std::shared_ptr<CombatHintContainer> _combatHintContainer;
    bool _isOpponentMuted = false;
};

} // namespace game::combat
