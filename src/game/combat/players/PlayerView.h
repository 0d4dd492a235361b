#pragma once

#include "game/combat/players/LongEffectsList.h"
#include "game/combat/players/PetView.h"
#include "game/combat/players/PlayerAvatar.h"
#include "game/combat/players/PlayerHeaderView.h"
#include "game/combat/players/PlayerRunesList.h"
#include "game/combat/players/PlayerStatsView.h"

namespace game::combat {

/// One duelist and all that is told of him. Our x of 0 is the line on which he stands.
class PlayerView : public toolkit::SimpleGroup {
public:
    // Where animations are played, in our own coordinates.
    display::Point avatarPoint() const; ///< Between the feet.
    display::Point centerPoint() const;
    display::Point topPoint() const;

    // The first three are null until the game starts.
    const std::shared_ptr<PlayerHeaderView>& header() const { return _header; }
    const std::shared_ptr<PlayerRunesList>& runesList() const { return _runesList; }
    const std::shared_ptr<LongEffectsList>& longEffectsList() const { return _longEffectsList; }
    const std::shared_ptr<PetView>& petView() const { return _petView; }
    const std::shared_ptr<PlayerAvatar>& avatarView() const { return _avatar; }

    void startGame(
        const std::shared_ptr<CombatGameModel>& gameModel, const std::shared_ptr<AnimationsController>& animations);
    /// All but the avatar fades. The callback comes when the avatar has disappeared too, if it does.
    void endGame(bool disappearAvatar, platform::Callback<void()> disappearCompleteHandler = {});

    /// What shows a user skill of this player; null when nothing does.
    std::shared_ptr<toolkit::SmartDisplayObjectContainer> getViewByUserSkill(int skillId) const;

protected:
    explicit PlayerView(bool leftPlayerAlign) : _isLeft(leftPlayerAlign) {}
    void initInstance() override;
    void createChildren() override;

private:
    /// Appears with the rest when the game starts, and leaves with it.
    template <class T, class... Args>
    std::shared_ptr<T> addFading(Args&&... args);
    void reactToSkills();
    void showCondition(bool isOn, bool& isShown, const char* action);
    void handleSpellBegin(const platform::Event& event);

    bool _isLeft;
    std::shared_ptr<PlayerAvatar> _avatar;
    std::shared_ptr<PetView> _petView;
    std::shared_ptr<PlayerHeaderView> _header;
    std::shared_ptr<PlayerRunesList> _runesList;
    std::shared_ptr<LongEffectsList> _longEffectsList;
    std::shared_ptr<PlayerStatsView> _statsView;

    std::shared_ptr<CombatGameModel> _model;
    std::shared_ptr<AnimationsController> _animations;
    int _lastHealth = 0;
    bool _isParalyzed = false;
    bool _isStunned = false;
};

} // namespace game::combat
