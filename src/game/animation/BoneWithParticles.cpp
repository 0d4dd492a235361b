/*
 * Ties an effect of particles to a bone of a skeleton. `find` reads the names of the bone and its
 * slots once and remembers slot numbers, so that `update` needs no names when it carries the pose
 * over to the particle system. Strengths are computed from the configured options each time, while
 * the results go into the system's own options.
 */
#include "game/animation/BoneWithParticles.h"

#include <algorithm>

namespace game::animation {

using particles::ColorArgb;
using particles::SystemOptions;
using skeleton::Skeleton;

namespace {

// An alpha of 50 of 255 gives a share of 0.5; 100 of 255 and more give 1.
constexpr double FULL_ALPHA = 100.0 / 255;

// Pairs a slot's name with the option it weakens. The pointer to member lets one loop in `update`
// serve them all.
struct Parameter {
    std::string_view slotName;
    double SystemOptions::*number;
};

constexpr std::array PARAMETERS{
    Parameter{"startSize", &SystemOptions::startParticleSize},
    Parameter{"startSizeVariance", &SystemOptions::startParticleSizeVariance},
    Parameter{"finishSize", &SystemOptions::finishParticleSize},
    Parameter{"finishSizeVariance", &SystemOptions::finishParticleSizeVariance},
    Parameter{"lifespan", &SystemOptions::lifespan},
    Parameter{"lifespanVariance", &SystemOptions::lifespanVariance},
    Parameter{"varianceX", &SystemOptions::sourceVarianceX},
    Parameter{"varianceY", &SystemOptions::sourceVarianceY},
    Parameter{"speed", &SystemOptions::speed},
    Parameter{"speedVariance", &SystemOptions::speedVariance},
    Parameter{"gravityX", &SystemOptions::gravityX},
    Parameter{"gravityY", &SystemOptions::gravityY},
    Parameter{"maxRadius", &SystemOptions::maxRadius},
    Parameter{"maxRadiusVariance", &SystemOptions::maxRadiusVariance},
    Parameter{"minRadius", &SystemOptions::minRadius},
    Parameter{"minRadiusVariance", &SystemOptions::minRadiusVariance},
    Parameter{"degSec", &SystemOptions::rotatePerSecond},
    Parameter{"degSecVariance", &SystemOptions::rotatePerSecondVariance},
    Parameter{"startRotation", &SystemOptions::rotationStart},
    Parameter{"startRotationVariance", &SystemOptions::rotationStartVariance},
    Parameter{"endRotation", &SystemOptions::rotationEnd},
    Parameter{"endRotationVariance", &SystemOptions::rotationEndVariance},
};

} // namespace

std::optional<BoneWithParticles> BoneWithParticles::find(const skeleton::SkeletonData& data, size_t bone) {
    const std::string& name = data.bones()[bone].name;
    const size_t colon = name.find(':');
    // Something must follow the colon: "$p" and "$p:" carry no effect. What stands before it is
    // free, so "$p2:fire" names "fire.zip" as well as "$p:fire" does.
    if (!name.starts_with("$p") || colon == std::string::npos || colon + 1 == name.size())
        return std::nullopt;
    BoneWithParticles found(name, bone);
    for (size_t i = 0; i < data.slots().size(); ++i)
        if (const auto& slot = data.slots()[i]; slot.bone == bone)
            found.addSlot(std::string_view(slot.name).substr(0, slot.name.find(':')), i);
    return found;
}

// Unknown names are ignored. If two slots of a bone have the same name, the later one wins: single
// slots are overwritten here, numbers when `update` runs through them in order.
void BoneWithParticles::addSlot(std::string_view name, size_t slot) {
    const auto parameter = std::find_if(
        PARAMETERS.begin(), PARAMETERS.end(), [&](const Parameter& known) { return known.slotName == name; });
    if (parameter != PARAMETERS.end())
        _numbers.emplace_back(slot, parameter->number);
    else if (name == "below")
        _isBelow = true;
    else if (name == "worldSpace")
        _isWorldSpace = true;
    else if (name == "emission")
        _emission = slot;
    else if (name == "alpha")
        _alpha = slot;
    else if (name == "startColor")
        _startColor = slot;
    else if (name == "finishColor")
        _finishColor = slot;
}

void BoneWithParticles::update(const Skeleton& skeleton, display::Point place, const SystemOptions& configured,
    particles::QuarnParticleSystem& system) const {
    auto& options = system.options();
    const auto bone = skeleton.bonePlace(_bone);
    // In world space the source moves and the system stays put, so particles already born keep
    // their place. Otherwise the system itself moves and takes its particles along.
    if (_isWorldSpace) {
        options.sourceX = bone.x + place.x;
        options.sourceY = bone.y + place.y;
        options.angle = bone.rotation;
    } else {
        system.setPosition(bone.x, bone.y);
        system.setRotation(bone.rotation);
    }

    const auto share = [&](size_t slot) { return std::min(1.0, skeleton.slotColor(slot).alpha / FULL_ALPHA); };
    const auto color = [&](size_t slot) {
        const auto& [red, green, blue, alpha] = skeleton.slotColor(slot);
        return ColorArgb{red, green, blue, alpha};
    };
    // Starts from the configured value, not from the present one, which would shrink with every
    // update. A speed of 200 at alpha 25 of 255 is 50 each time.
    for (const auto& [slot, number] : _numbers)
        options.*number = configured.*number * share(slot);
    if (_emission)
        options.emissionRate = configured.defaultEmissionRate() * share(*_emission);
    if (_startColor)
        options.startColor = color(*_startColor);
    if (_finishColor)
        options.finishColor = color(*_finishColor);
    // Taken as it is, not as a share: 100 of 255 shows the effect at about 0.39, not in full.
    if (_alpha)
        system.setAlpha(skeleton.slotColor(*_alpha).alpha);
}

} // namespace game::animation
