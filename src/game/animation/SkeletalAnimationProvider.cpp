#include "game/animation/SkeletalAnimationProvider.h"

#include "corelib/Logger.h"
#include "game/animation/SkeletalAnimation.h"
#include "platform/Error.h"

#include <set>

namespace game::animation {

using platform::ZipArchive;
using skeleton::Atlas;
using skeleton::Skeleton;
using skeleton::SkeletonData;

namespace {

// Beyond these an animation costs more than it should. It is played all the same.
constexpr int MAX_TRIANGLES = 1000;
constexpr int MAX_PARTICLE_SYSTEMS = 20;
constexpr int MAX_TOTAL_PARTICLES = 1000;

} // namespace

SkeletalAnimationProvider::SkeletalAnimationProvider(
    const std::string& animationId, const ZipArchive& archive, display::BlockFormats formats)
    : BaseAnimationProvider(animationId, formats) {
    const bool isArmature = archive.find("texture.json") != nullptr;
    const Atlas atlas = isArmature ? Atlas::readJson(contentOf(archive, "texture.json"))
                                   : Atlas::readText(contentOf(archive, "skeleton.atlas"));
    auto page = readPicture(archive, isArmature ? "texture" : "skeleton");
    std::visit([&](auto& content) { content.isPremultiplied = atlas.isPremultiplied(); }, page);
    const auto [width, height] = sizeOf(page);
    _data = SkeletonData::read(contentOf(archive, "skeleton.json"), atlas, width, height);
    for (const auto& complaint : _data->complaints())
        complain(complaint);
    _page = addPicture(std::move(page));
    readInnerArchives(archive);
    findBones();
}

/// One that can't be played is left out.
void SkeletalAnimationProvider::readInnerArchives(const ZipArchive& archive) {
    for (const auto& name : namesOf(archive, ".zip")) {
        try {
            const auto inner = ZipArchive::read(contentOf(archive, name));
            if (!inner)
                throw platform::Error("The archive is damaged");
            _effects.emplace(name, readParticles(*inner, name));
        } catch (const std::exception& error) {
            leaveOut("Particle \"" + name + "\" in \"" + animationId() + "\" - " + error.what());
        }
    }
}

void SkeletalAnimationProvider::findBones() {
    const std::string subject = "Animation \"" + animationId() + "\" contains ";
    std::set<std::string> used;
    int particleCount = 0;
    for (size_t i = 0; i < _data->bones().size(); ++i) {
        const auto bone = BoneWithParticles::find(*_data, i);
        if (!bone)
            continue;
        const auto effect = _effects.find(bone->archiveName());
        if (effect == _effects.end()) {
            complain("Animation \"" + animationId() + "\" does not contain particles \"" + bone->archiveName() + "\"");
            continue;
        }
        _bones.push_back(*bone);
        used.insert(effect->first);
        particleCount += effect->second.options.maxParticles;
    }
    for (const auto& [name, effect] : _effects)
        if (!used.contains(name))
            complain(subject + "unused particles \"" + name + "\"");
    if (_bones.size() > MAX_PARTICLE_SYSTEMS)
        complain(subject + std::to_string(_bones.size()) + " particle systems. Recommended less then " +
                 std::to_string(MAX_PARTICLE_SYSTEMS) + ".");
    if (particleCount > MAX_TOTAL_PARTICLES)
        complain(subject + "in total " + std::to_string(particleCount) +
                 " particles. Recommended less then: " + std::to_string(MAX_TOTAL_PARTICLES) + ".");
}

std::shared_ptr<IAnimation> SkeletalAnimationProvider::create() {
    const auto skeleton = platform::create<Skeleton>(_data, texture(_page));
    if (const int count = skeleton->triangleCount(); count > MAX_TRIANGLES && !std::exchange(_isWarned, true))
        corelib::Logger::logWarning(
            "SkeletalAnimation", "Animation \"" + animationId() + "\" contains in total " + std::to_string(count) +
                                     " triangles. Recommended less then: " + std::to_string(MAX_TRIANGLES) + ".");
    std::vector<SkeletalAnimation::Particles> particles;
    for (const auto& bone : _bones) {
        const auto& effect = _effects.at(bone.archiveName());
        particles.push_back({bone, effect.options, createParticles(effect)});
    }
    return platform::create<SkeletalAnimation>(animationId(), skeleton, std::move(particles));
}

} // namespace game::animation
