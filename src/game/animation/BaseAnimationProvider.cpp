#include "game/animation/BaseAnimationProvider.h"

#include "platform/Error.h"

#include <bit>

namespace game::animation {

using display::Texture;

namespace {

constexpr int LARGEST_SIDE = 2048;

bool isPowerOfTwo(int side) {
    return std::has_single_bit(unsigned(side));
}

} // namespace

const std::string* BaseAnimationProvider::contentOf(const platform::ZipArchive& archive, std::string_view name) {
    const auto* entry = archive.find(name);
    return entry && !entry->bytes.empty() ? &entry->bytes : nullptr;
}

size_t BaseAnimationProvider::addPicture(const platform::ZipArchive& archive, std::string_view name,
                                         bool isPremultiplied) {
    const auto* bytes = contentOf(archive, name);
    if (!bytes)
        throw platform::Error("Not found texture file for animation: " + _animationId);
    auto pixels = platform::decodePicture(*bytes);
    if (!pixels)
        throw platform::Error("The texture file is damaged: " + std::string(name));
    const std::string info = "Archive \"" + _animationId + "\" (" + std::to_string(pixels->width) + "x" +
                             std::to_string(pixels->height) + ")";
    if (!isPowerOfTwo(pixels->width) || !isPowerOfTwo(pixels->height))
        complain("Texture size must be power of two. " + info);
    if (std::max(pixels->width, pixels->height) > LARGEST_SIDE)
        complain("Texture size must be 2048 pixels or less. " + info);
    if (isPremultiplied)
        pixels->isPremultiplied = true;
    else
        pixels->premultiply();
    _pictures.push_back({std::move(*pixels), nullptr});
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

} // namespace game::animation
