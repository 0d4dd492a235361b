#pragma once

#include "game/animation/AnimationContainer.h"
#include "game/animation/IProjectile.h"
#include "game/combat/players/CombatSkillTooltip.h"

namespace game::combat {

/// One value of a duelist: its sign and a number that flares up when it changes.
class PlayerStatValueView : public toolkit::SimpleGroup, public animation::IProjectileCollector {
public:
    int skillId() const { return _about.userSkillId; }
    void showValue(int value);

    display::Point collectingGlobalPosition() const override { return localToGlobal({width() / 2, height() / 2}); }
    void collect(animation::IProjectile&) override {} // It changes when the model does.

protected:
    explicit PlayerStatValueView(const CombatSkillTooltipData& about) : _about(about) {}
    void initInstance() override;
    void createChildren() override;

private:
    CombatSkillTooltipData _about;
    std::optional<int> _value;
    std::shared_ptr<animation::AnimationContainer> _bgAnimation;
    std::shared_ptr<ui::GameTextField> _valueText;
};

} // namespace game::combat
