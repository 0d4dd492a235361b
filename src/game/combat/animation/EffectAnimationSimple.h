#pragma once

#include "game/combat/animation/CombatAnimation.h"

namespace game::combat {

/// Stands in for the animation of an effect that has none, for developers who want to see it: its picture or its name.
class EffectAnimationSimple : public CombatAnimation {
public:
    void show() override;

protected:
    EffectAnimationSimple(int effectType, int effectId) : _effectType(effectType), _effectId(effectId) {}
    void createChildren() override;

private:
    void addTitle(const std::string& title);

    int _effectType;
    int _effectId;
    std::shared_ptr<display::DisplayObject> _sign;
};

} // namespace game::combat
