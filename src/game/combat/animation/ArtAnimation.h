#pragma once

#include "game/animation/AnimationManager.h"
#include "game/combat/animation/CombatAnimation.h"

namespace game::combat {

/// A combat animation made by the artists. Starts when it is shown and has arrived, whichever comes later.
///
/// Its first state is played once. An event "action" on its time line lets the duel go on while the rest is still seen.
class ArtAnimation : public CombatAnimation {
public:
    void show() override;
    /// Of the present pose, in the coordinates of our parent but for our place; empty until there is one.
    display::Rectangle getAnimationBounds() const;

protected:
    /// For the right player it is mirrored.
    ArtAnimation(std::string animationDicLink, bool alignLeft)
        : _animationDicLink(std::move(animationDicLink)), _alignLeft(alignLeft) {}
    void initInstance() override;
    void destroy() override;

    /// Once, when it is there and shown.
    virtual void play();
    /// It can't be had.
    virtual void handleMissing() { complete(); }
    const animation::AnimationPtr& animation() const { return _animation; }

private:
    void applyAnimation(const animation::AnimationPtr& animation);
    void playWhenReady();
    void handleAnimationEvent(const std::string& eventName);

    std::string _animationDicLink;
    bool _alignLeft;
    animation::AnimationPtr _animation;
    bool _isMissing = false;
    bool _isShown = false;
    bool _isPlaying = false;
};

} // namespace game::combat
