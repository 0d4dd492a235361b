#pragma once

#include "game/animation/AnimationManager.h"
#include "game/animation/IProjectile.h"
#include "game/ui/GameImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <array>

namespace game::combat {

/// A player's shield: it grows in pieces until it is whole, and bursts when it has taken a blow.
class ShieldView : public toolkit::SmartDisplayObjectContainer, public animation::IProjectileCollector {
public:
    /// It is whole at the maximum.
    void showValue(int value, int maximum);

    display::Point collectingGlobalPosition() const override { return localToGlobal({width() / 2, height() / 2}); }
    void collect(animation::IProjectile&) override {} // It changes when the model does.

protected:
    ShieldView() = default;
    void initInstance() override;
    void createChildren() override;
    void destroy() override;

private:
    void applyAnimation(const animation::AnimationPtr& animation);
    void playChange();
    void handleAnimationEnd();
    void showPieces(int count);
    void showState();

    int _value = -1; ///< Nothing was shown yet.
    bool _isWhole = false;
    std::array<std::shared_ptr<ui::GameImage>, 3> _pieces;
    std::shared_ptr<ui::GameImage> _wholeShield;
    animation::AnimationPtr _animation;
};

} // namespace game::combat
