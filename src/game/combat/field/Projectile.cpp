#include "game/combat/field/Projectile.h"

#include "display/FrameClock.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using display::FrameClock;

namespace {

constexpr double EMITTING_SECONDS = 0.1;

} // namespace

void Projectile::init(display::Point target, platform::Callback<void()> emitCallback) {
    _isMovingRight = _emittingPoint.x < target.x;
    const auto system = dic().getProjectileSystem(_type);
    if (!system || system->projectile_animation().empty()) {
        dispose(); // It would never be seen.
        return;
    }
    animation::AnimationManager::getInstance().getAnimation(
        system->projectile_animation(), whileAlive([this, emitCallback](const animation::AnimationPtr& animation) {
            if (!animation) {
                dispose();
                return;
            }
            _animation = animation;
            view()->setTouchable(false);
            view()->setPosition(_emittingPoint.x, _emittingPoint.y);
            emitCallback();
        }));
}

void Projectile::playEmitting(platform::Callback<void()> completeCallback) {
    FrameClock::game().delayCall(std::move(completeCallback), EMITTING_SECONDS);
}

void Projectile::playMoving(platform::Callback<void()> completeCallback) {
    if (!_animation)
        return;
    _animation->start();
    _animation->playState("moving");
    FrameClock::game().delayCall(std::move(completeCallback), timeForMovingSeconds());
}

void Projectile::playCollecting(platform::Callback<void()> completeCallback) {
    if (!_animation)
        dispose();
    else
        _animation->playState("collecting", std::move(completeCallback));
}

} // namespace game::combat
