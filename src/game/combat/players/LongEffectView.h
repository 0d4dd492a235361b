#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/TintImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace proto::combat {
class LongEffect;
}

namespace game::combat {

/// An effect that lies on a player, with the turns that it still has.
class LongEffectView : public toolkit::SmartDisplayObjectContainer {
public:
    static constexpr double SIZE = 60;

    int longEffectId() const;
    /// The effect of the dictionary.
    int effectId() const;
    /// Its turns have changed.
    void update();
    /// It shrinks and is gone.
    void disappear();

    /// Our middle on the stage: from here its projectiles fly.
    display::Point emittingGlobalPosition() const { return localToGlobal({width() / 2, height() / 2}); }

protected:
    LongEffectView(std::shared_ptr<const proto::combat::LongEffect> effect, bool leftPlayerAlign)
        : _effect(std::move(effect)), _isLeft(leftPlayerAlign) {}
    void initInstance() override;
    void createChildren() override;

private:
    void appear();

    std::shared_ptr<const proto::combat::LongEffect> _effect;
    bool _isLeft;
    bool _isEndless = false; ///< It comes from a rune: nobody counts its turns.
    std::shared_ptr<toolkit::TintImage> _icon;
    std::shared_ptr<toolkit::SmartImage> _counterPlate;
    std::shared_ptr<ui::GameTextField> _counter;
};

} // namespace game::combat
