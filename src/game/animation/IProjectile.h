#pragma once

#include "display/DisplayObject.h"

namespace game::animation {

/// Something small that flies from where it happened to the part of the display that it changes. All points are those
/// of the stage. It is held until it is disposed; it may dispose itself when it has nothing (more) to show.
class IProjectile : public platform::Object {
public:
    /// Null until `init` has answered.
    virtual std::shared_ptr<display::DisplayObject> view() const = 0;
    virtual double timeForMovingSeconds() const = 0;
    /// Decides on which side it is heard.
    virtual bool isMovingRight() const = 0;
    virtual display::Point globalEmittingPoint() const = 0;

    /// Answers when it is ready to be shown.
    virtual void init(display::Point target, platform::Callback<void()> emitCallback) = 0;
    virtual void playEmitting(platform::Callback<void()> completeCallback) = 0;
    /// Its look while it flies: others move it. Answers when the flight is over.
    virtual void playMoving(platform::Callback<void()> completeCallback) = 0;
    virtual void playCollecting(platform::Callback<void()> completeCallback) = 0;
};

/// Where projectiles land.
class IProjectileCollector {
public:
    virtual ~IProjectileCollector() = default;

    /// On the stage, as it lies now.
    virtual display::Point collectingGlobalPosition() const = 0;
    virtual void collect(IProjectile& projectile) = 0;
};

} // namespace game::animation
