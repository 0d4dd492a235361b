#pragma once

#include "game/animation/IProjectile.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::combat {

/// The charges that a player has gathered, one sign each. The next free place is where they fly to.
class SplashesBar : public toolkit::HorizontalGroup, public animation::IProjectileCollector {
public:
    void showValue(int value, int maximum);

    display::Point collectingGlobalPosition() const override;
    void collect(animation::IProjectile&) override {} // It changes when the model does.

protected:
    /// Fills from the left or from the right.
    explicit SplashesBar(bool fromLeftToRight);
    void initInstance() override;

private:
    /// From the end at which it begins to fill.
    const display::DisplayObject& slot(int index) const {
        return *childAt(_isFromLeft ? index : childCount() - 1 - index);
    }

    bool _isFromLeft;
    int _value = 0;
};

} // namespace game::combat
