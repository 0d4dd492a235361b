#pragma once

#include "game/animation/IAnimation.h"

namespace game::animation {

/// What all kinds of animations have in common: the time that runs for them.
class BaseAnimation : public platform::Object, public IAnimation {
public:
    const std::string& id() const override { return _animationId; }
    void destroyAnimation() override { dispose(); }

protected:
    explicit BaseAnimation(std::string animationId) : _animationId(std::move(animationId)) {}
    void destroy() override { stopTime(); }

    void startTime(Runs when);
    void stopTime();
    virtual void advanceTime(double seconds) = 0;

private:
    void handleEnterFrame(platform::Event& event) { advanceTime(*event.data<double>()); }

    std::string _animationId;
    std::weak_ptr<display::DisplayObject> _timeSource; ///< Whose frames are ours.
};

} // namespace game::animation
