#pragma once

#include "game/animation/AnimationManager.h"
#include "game/animation/IProjectile.h"

namespace game::combat {

/// A spark of a burst stone that flies to what it changes.
class Projectile : public animation::IProjectile {
public:
    std::shared_ptr<display::DisplayObject> view() const override {
        return _animation ? _animation->getView() : nullptr;
    }
    double timeForMovingSeconds() const override { return 0.6; }
    bool isMovingRight() const override { return _isMovingRight; }
    display::Point globalEmittingPoint() const override { return _emittingPoint; }

    void init(display::Point target, platform::Callback<void()> emitCallback) override;
    void playEmitting(platform::Callback<void()> completeCallback) override;
    void playMoving(platform::Callback<void()> completeCallback) override;
    void playCollecting(platform::Callback<void()> completeCallback) override;

protected:
    /// The type is that of a projectile system: how it looks, not where it flies.
    Projectile(display::Point globalEmittingPoint, std::string type)
        : _emittingPoint(globalEmittingPoint), _type(std::move(type)) {}
    void destroy() override { _animation = nullptr; }

private:
    display::Point _emittingPoint;
    std::string _type;
    bool _isMovingRight = false;
    animation::AnimationPtr _animation;
};

} // namespace game::combat
