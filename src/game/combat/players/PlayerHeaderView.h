#pragma once

#include "game/combat/players/CombatProgressBar.h"
#include "game/combat/players/ShieldView.h"
#include "game/combat/players/SplashesBar.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::combat {

class CombatGameModel;

/// Who it is, and the four values that decide the duel: health, mana, charges and the shield. They show what has been
/// played so far.
class PlayerHeaderView : public toolkit::SimpleGroup {
public:
    const std::shared_ptr<ShieldView>& shieldView() const { return _shieldView; }

    void startGame(const std::shared_ptr<CombatGameModel>& gameModel);
    /// The shield, the charges, mana and health; null for all else.
    std::shared_ptr<toolkit::SmartDisplayObjectContainer> getViewByUserSkill(int skillId) const;

protected:
    explicit PlayerHeaderView(bool leftPlayerAlign) : _isLeft(leftPlayerAlign) {}
    void createChildren() override;
    void destroy() override;

private:
    void showNick();
    void lockElements();
    void handlePlayerChanged();
    void showSkills(double seconds);
    void showBar(CombatProgressBar& bar, int value, int maximum, double seconds, const char* increaseSound);
    void updateBg();

    bool _isLeft;
    std::shared_ptr<CombatGameModel> _model;
    std::shared_ptr<ui::GameImage> _bg;
    std::shared_ptr<ShieldView> _shieldView;
    std::shared_ptr<toolkit::VerticalGroup> _bars;
    std::shared_ptr<ui::AutoFitTextField> _nick;
    std::shared_ptr<CombatProgressBar> _healthBar;
    std::shared_ptr<CombatProgressBar> _manaBar;
    std::shared_ptr<SplashesBar> _splashesBar;
};

} // namespace game::combat
