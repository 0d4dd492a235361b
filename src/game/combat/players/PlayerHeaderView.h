#pragma once

#include "game/combat/players/ShieldView.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

class CombatGameModel;

/// Who it is, and the four values that decide the duel: health, mana, charges and the shield.
class PlayerHeaderView : public toolkit::SimpleGroup {
public:
    /// Drawn by the combat view together with others; hidden then.
    const std::shared_ptr<ui::GameImage>& bg() const { return _bg; }
    const std::shared_ptr<ShieldView>& shieldView() const { return _shieldView; }

    void startGame(const std::shared_ptr<CombatGameModel>& gameModel);
    /// The shield, the charges, mana and health; null for all else.
    std::shared_ptr<toolkit::SmartDisplayObjectContainer> getViewByUserSkill(int skillId) const;

protected:
    explicit PlayerHeaderView(bool leftPlayerAlign) : _isLeft(leftPlayerAlign) {}
    void createChildren() override;

private:
    bool _isLeft;
    std::shared_ptr<ui::GameImage> _bg;
    std::shared_ptr<ShieldView> _shieldView;
};

} // namespace game::combat
