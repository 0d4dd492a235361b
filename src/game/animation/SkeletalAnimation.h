#pragma once

#include "game/animation/BaseAnimation.h"
#include "game/animation/BoneWithParticles.h"

namespace game::animation {

/// A figure or an effect that moves by its bones, with the particles that they carry.
class SkeletalAnimation : public BaseAnimation {
public:
    struct Particles {
        const BoneWithParticles& bone; ///< The archive outlives us.
        const particles::SystemOptions& configured;
        std::shared_ptr<particles::QuarnParticleSystem> system;
    };

    /// ARGB, of the particles of one bone, "$p:fire".
    void setParticlesColor(std::string_view boneName, uint32_t color);
    const skeleton::Skeleton& skeleton() const { return *_skeleton; }

    std::string_view animationType() const override { return "SkeletalAnimation"; }
    const std::vector<std::string>& getStates() const override { return _skeleton->data().stateNames(); }
    std::shared_ptr<display::DisplayObject> getView() override;
    void start(Runs when = Runs::WHILE_SHOWN) override;
    /// Time goes on for particles until the last one is gone.
    void stop() override;
    void playState(const std::string& state, platform::Callback<void()> completeCallback = {}) override;
    void setEventCallback(platform::Callback<void(const std::string&)> callback) override;
    /// Of the skeleton alone.
    display::Rectangle getAnimationBounds() const override { return _skeleton->bounds(_skeleton.get()); }

protected:
    SkeletalAnimation(
        std::string animationId, std::shared_ptr<skeleton::Skeleton> skeleton, std::vector<Particles> particles)
        : BaseAnimation(std::move(animationId)), _skeleton(std::move(skeleton)), _particles(std::move(particles)) {}
    void initInstance() override;
    void destroy() override;
    void advanceTime(double seconds) override;

private:
    class View;

    void updateParticles();

    std::shared_ptr<skeleton::Skeleton> _skeleton;
    std::vector<Particles> _particles;
    std::shared_ptr<View> _view;
    bool _isRunning = false;
};

} // namespace game::animation
