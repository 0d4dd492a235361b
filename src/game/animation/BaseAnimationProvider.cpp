/*
 * Reads pictures and particle configurations out of an archive and turns them into textures and
 * particle systems. `addPicture` keeps the content under a number, `makeTextures` moves it into a
 * texture of the same number, and `createParticles` looks that texture up. After a lost context,
 * `restoreTextures` refills the same textures from a second reading, so animations that already
 * use them need no change.
 */
#include "game/animation/BaseAnimationProvider.h"

#include "platform/Error.h"

#include <bit>

namespace game::animation {

using display::PictureContent;
using display::Texture;
using particles::QuarnParticleSystem;
using platform::Error;
using platform::ZipArchive;

namespace {

constexpr int LARGEST_SIDE = 2048;

bool isPowerOfTwo(int side) {
    return std::has_single_bit(unsigned(side));
}

/// What file systems put into archives for themselves.
bool isHidden(std::string_view entryName) {
    // "._fire.png" is hidden by its first character, "__MACOSX/._fire.png" by the "/." within.
    return entryName.starts_with('.') || entryName.find("/.") != std::string_view::npos;
}

} // namespace

const std::string& BaseAnimationProvider::contentOf(const ZipArchive& archive, std::string_view name) {
    const auto* entry = archive.find(name);
    // An empty entry counts as missing. The text that is returned belongs to the archive and must
    // not outlive it.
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

PictureContent BaseAnimationProvider::readPicture(const ZipArchive& archive, std::string_view name) const {
    const std::string pixels = std::string(name) + ".png", blocks = std::string(name) + ".atf";
    // Pixels win when both are there. When neither is, the ".png" name stays, and `contentOf`
    // throws with it.
    const auto& file = archive.find(pixels) || !archive.find(blocks) ? pixels : blocks;
    try {
        return display::readPicture(contentOf(archive, file), _formats);
    } catch (const Error& error) {
        throw Error("\"" + file + "\": " + error.what());
    }
}

size_t BaseAnimationProvider::addPicture(PictureContent content) {
    // The size is taken now, since the content is moved away below.
    const auto [width, height] = sizeOf(content);
    const std::string info =
        "Archive \"" + _animationId + "\" (" + std::to_string(width) + "x" + std::to_string(height) + ")";
    // Neither check rejects the picture. 3000x3000 brings both complaints, 4096x4096 the second
    // alone.
    if (!isPowerOfTwo(width) || !isPowerOfTwo(height))
        complain("Texture size must be power of two. " + info);
    if (std::max(width, height) > LARGEST_SIDE)
        complain("Texture size must be 2048 pixels or less. " + info);
    // Blocks are compressed and stay as they are.
    if (auto* pixels = std::get_if<platform::Bitmap>(&content))
        pixels->premultiply();
    _pictures.push_back({std::move(content), nullptr});
    return _pictures.size() - 1;
}

// Moves the content out of each picture, so its size has to be read first and the call can't be
// repeated with the same content.
void BaseAnimationProvider::makeTextures(const platform::Callback<void()>& restoreHandler) {
    for (auto& picture : _pictures) {
        const auto [width, height] = sizeOf(picture.content);
        const auto texture = Texture::empty(width, height, {.hasMipMaps = true, .keepsPixels = false});
        texture->storage()->setContent(std::move(picture.content));
        texture->storage()->setRestoreHandler(restoreHandler);
        picture.texture = texture;
    }
}

// Pairs pictures by number, which relies on both readings adding them in the same order. The
// textures must have been made before; `again` needs none and gives up its content. If it has
// fewer pictures, the rest of ours are left alone.
void BaseAnimationProvider::restoreTextures(BaseAnimationProvider& again) {
    for (size_t i = 0; i < std::min(_pictures.size(), again._pictures.size()); ++i)
        _pictures[i].texture->storage()->setContent(std::move(again._pictures[i].content));
}

// --- Particles ---

std::string BaseAnimationProvider::lastOf(const ZipArchive& archive, std::string_view extension) {
    const auto names = namesOf(archive, extension);
    // The pattern stands in for a name so that the error can say what was sought: `contentOf`
    // finds no "*.pex" and throws with that text.
    return names.empty() ? "*" + std::string(extension) : names.back();
}

std::string BaseAnimationProvider::lastPictureOf(const ZipArchive& archive) {
    const auto names = namesOf(archive, ".png");
    const std::string file = names.empty() ? lastOf(archive, ".atf") : names.back();
    // "fire.png" becomes "fire", to which `readPicture` adds an extension again. With no picture
    // at all, "*.atf" becomes "*", and the error names "*.png".
    return file.substr(0, file.rfind('.'));
}

BaseAnimationProvider::ParticleEffect BaseAnimationProvider::readParticles(
    const ZipArchive& archive, const std::string& archiveName) {
    // No texture exists yet on the worker; `createParticles` sets the frames later.
    ParticleEffect effect{particles::SystemOptions::read(contentOf(archive, lastOf(archive, ".pex")), nullptr)};
    // Whoever shows it says where.
    effect.options.sourceX = effect.options.sourceY = 0;
    effect.picture = addPicture(readPicture(archive, lastPictureOf(archive)));
    if (effect.options.maxParticles > QuarnParticleSystem::CAPACITY_LIMIT)
        complain("Particle system \"" + archiveName + "\" contains " + std::to_string(effect.options.maxParticles) +
                 " particles. Limited to: " + std::to_string(QuarnParticleSystem::CAPACITY_LIMIT) + ".");
    return effect;
}

std::shared_ptr<QuarnParticleSystem> BaseAnimationProvider::createParticles(const ParticleEffect& effect) const {
    // A copy, because the effect is shared by all animations of this provider.
    auto options = effect.options;
    options.frames = {texture(effect.picture)};
    return platform::create<QuarnParticleSystem>(options);
}

} // namespace game::animation
