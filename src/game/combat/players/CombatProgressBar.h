#pragma once

#include "game/animation/IProjectile.h"
#include "game/combat/players/CombatProgressBarHint.h"
#include "game/combat/players/PictureShine.h"
#include "toolkit/component/progress/ImageProgressBar.h"
#include "toolkit/display/SmartSprite.h"

namespace game::combat {

/// A player's health or mana. Each change is told in figures at the end of the line, which moves to the new value;
/// there lands, too, what flies to it.
class CombatProgressBar : public toolkit::ImageProgressBar, public animation::IProjectileCollector {
public:
    /// The pictures of a badge.
    struct HintKeys {
        const char* bg;
        const char* spark;
    };
    struct Keys {
        const char* line;
        HintKeys increase;
        HintKeys decrease;
    };

    /// Without time the new value simply stands there.
    void showValue(int value, int maximum, double seconds);
    /// While the value is at least this, the mana teaser beats, and the bar shines with it.
    void addTeaser(int minValue);

    display::Point collectingGlobalPosition() const override;
    void collect(animation::IProjectile&) override {} // It changes when the model does.

protected:
    /// Fills from the left or from the right.
    CombatProgressBar(const Keys& keys, bool fromLeftToRight);
    void createChildren() override;
    void destroy() override;
    std::shared_ptr<display::DisplayObject> createLineBar() override;

private:
    void showHint(int difference);
    bool isHintToTheRight(int difference) const;
    void removeHint();
    void followLine();
    void handleMoved();
    void checkTeaser();

    double lineEnd() const { return _line->x() + lineOffsetX(); }

    Keys _keys;
    bool _isFromLeft;
    std::shared_ptr<toolkit::SmartImage> _line;
    std::shared_ptr<ui::GameTextField> _label;
    std::shared_ptr<CombatProgressBarHint> _hint;
    int _teaserMinValue = -1;
    std::shared_ptr<toolkit::SmartSprite> _shineArea; ///< Shows the filled part.
    std::shared_ptr<PictureShine> _shine;
};

} // namespace game::combat
