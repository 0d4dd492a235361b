#pragma once

#include "particles/QuarnParticleSystem.h"
#include "skeleton/Skeleton.h"

#include <optional>

namespace game::animation {

/// A bone that carries an effect of particles: "$p:fire" that of the inner archive "fire.zip". All skeletons of an
/// archive share it.
///
/// Slots of the bone say more by their names, up to a colon. "below" puts the effect under the skeleton, "worldSpace"
/// lets particles stay behind when the animation moves. The others are animated: "startColor" and "finishColor" by
/// their colour, numbers like "speed" and "emission" by their alpha, which weakens what is configured; from 100 of 255
/// on it is that itself.
class BoneWithParticles {
public:
    /// Nothing when the bone carries none.
    static std::optional<BoneWithParticles> find(const skeleton::SkeletonData& data, size_t bone);

    const std::string& name() const { return _name; }
    std::string archiveName() const { return _name.substr(_name.find(':') + 1) + ".zip"; }
    bool isBelow() const { return _isBelow; }
    bool isWorldSpace() const { return _isWorldSpace; }

    /// Brings the effect to where the bone is in this pose, and to the strength that the slots say. `place` is that of
    /// the whole animation.
    void update(const skeleton::Skeleton& skeleton, display::Point place, const particles::SystemOptions& configured,
        particles::QuarnParticleSystem& system) const;

private:
    using Number = double particles::SystemOptions::*;

    BoneWithParticles(std::string name, size_t bone) : _name(std::move(name)), _bone(bone) {}
    void addSlot(std::string_view name, size_t slot);

    std::string _name;
    size_t _bone;
    bool _isBelow = false;
    bool _isWorldSpace = false;
    std::vector<std::pair<size_t, Number>> _numbers; ///< Slots and what they weaken.
    std::optional<size_t> _emission;
    std::optional<size_t> _alpha;
    std::optional<size_t> _startColor;
    std::optional<size_t> _finishColor;
};

} // namespace game::animation
