#pragma once

#include "game/animation/BaseAnimation.h"
#include "particles/QuarnParticleSystem.h"

namespace game::animation {

/// An effect of particles as an animation. It has no states: whatever is "played" completes when the last particle is
/// gone.
class ParticleAnimation : public BaseAnimation {
public:
    particles::QuarnParticleSystem& particleSystem() { return *_particleSystem; }
    /// ARGB, of particles born from now on. The variances of the configuration stay.
    void setColorHex(uint32_t color) { _particleSystem->setColor(particles::ColorArgb::fromArgb(color)); }

    std::string_view animationType() const override { return "Particles"; }
    const std::vector<std::string>& getStates() const override;
    std::shared_ptr<display::DisplayObject> getView() override { return _particleSystem; }
    void start(Runs when = Runs::WHILE_SHOWN) override;
    /// Time goes on until the last particle is gone.
    void stop() override { _particleSystem->stop(); }
    void playState(const std::string& state, platform::Callback<void()> completeCallback = {}) override;
    void setEventCallback(platform::Callback<void(const std::string&)>) override {}
    display::Rectangle getAnimationBounds() const override { return {}; }

protected:
    ParticleAnimation(std::string animationId, std::shared_ptr<particles::QuarnParticleSystem> particleSystem)
        : BaseAnimation(std::move(animationId)), _particleSystem(std::move(particleSystem)) {}
    void initInstance() override;
    void destroy() override;
    void advanceTime(double seconds) override { _particleSystem->advanceTime(seconds); }

private:
    void handleComplete();

    std::shared_ptr<particles::QuarnParticleSystem> _particleSystem;
    platform::Callback<void()> _completeCallback;
};

} // namespace game::animation
