#include "game/animation/BaseAnimationProvider.h"

#include "platform/Error.h"

#include <bit>

namespace game::animation {

using display::Texture;
using particles::QuarnParticleSystem;
using platform::Bitmap;
using platform::Error;
using platform::ZipArchive;

namespace {

constexpr int LARGEST_SIDE = 2048;

bool isPowerOfTwo(int side) {
    return std::has_single_bit(unsigned(side));
}

/// What file systems put into archives for themselves.
bool isHidden(std::string_view entryName) {
    return entryName.starts_with('.') || entryName.find("/.") != std::string_view::npos;
}

} // namespace

const std::string& BaseAnimationProvider::contentOf(const ZipArchive& archive, std::string_view name) {
    const auto* entry = archive.find(name);
    if (!entry || entry->bytes.empty())
        throw Error("The archive has no \"" + std::string(name) + "\"");
    return entry->bytes;
}

std::vector<std::string> BaseAnimationProvider::namesOf(const ZipArchive& archive, std::string_view extension) {
    std::vector<std::string> names;
    for (const auto& [name, bytes] : archive.entries())
        if (name.ends_with(extension) && !isHidden(name))
            names.push_back(name);
    return names;
}

// --- Pictures ---

Bitmap BaseAnimationProvider::readPicture(const ZipArchive& archive, std::string_view name) {
    auto pixels = platform::decodePicture(contentOf(archive, name));
    if (!pixels)
        throw Error("The picture \"" + std::string(name) + "\" is damaged");
    return std::move(*pixels);
}

size_t BaseAnimationProvider::addPicture(Bitmap pixels) {
    const std::string info =
        "Archive \"" + _animationId + "\" (" + std::to_string(pixels.width) + "x" + std::to_string(pixels.height) + ")";
    if (!isPowerOfTwo(pixels.width) || !isPowerOfTwo(pixels.height))
        complain("Texture size must be power of two. " + info);
    if (std::max(pixels.width, pixels.height) > LARGEST_SIDE)
        complain("Texture size must be 2048 pixels or less. " + info);
    if (!pixels.isPremultiplied)
        pixels.premultiply();
    _pictures.push_back({std::move(pixels), nullptr});
    return _pictures.size() - 1;
}

void BaseAnimationProvider::makeTextures(const platform::Callback<void()>& restoreHandler) {
    for (auto& picture : _pictures) {
        picture.texture = Texture::fromBitmap(std::move(picture.pixels), {.hasMipMaps = true, .keepsPixels = false});
        picture.texture->storage()->setRestoreHandler(restoreHandler);
    }
}

void BaseAnimationProvider::restoreTextures(BaseAnimationProvider& again) {
    for (size_t i = 0; i < std::min(_pictures.size(), again._pictures.size()); ++i)
        _pictures[i].texture->storage()->setPixels(std::move(again._pictures[i].pixels));
}

// --- Particles ---

std::string BaseAnimationProvider::lastOf(const ZipArchive& archive, std::string_view extension) {
    const auto names = namesOf(archive, extension);
    return names.empty() ? "*" + std::string(extension) : names.back();
}

BaseAnimationProvider::ParticleEffect BaseAnimationProvider::readParticles(
    const ZipArchive& archive, const std::string& archiveName) {
    ParticleEffect effect{particles::SystemOptions::read(contentOf(archive, lastOf(archive, ".pex")), nullptr)};
    // Whoever shows it says where.
    effect.options.sourceX = effect.options.sourceY = 0;
    effect.picture = addPicture(readPicture(archive, lastOf(archive, ".png")));
    if (effect.options.maxParticles > QuarnParticleSystem::CAPACITY_LIMIT)
        complain("Particle system \"" + archiveName + "\" contains " + std::to_string(effect.options.maxParticles) +
                 " particles. Limited to: " + std::to_string(QuarnParticleSystem::CAPACITY_LIMIT) + ".");
    return effect;
}

std::shared_ptr<QuarnParticleSystem> BaseAnimationProvider::createParticles(const ParticleEffect& effect) const {
    auto options = effect.options;
    options.frames = {texture(effect.picture)};
    return platform::create<QuarnParticleSystem>(options);
}

} // namespace game::animation
