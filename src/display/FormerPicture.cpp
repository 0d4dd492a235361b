#include "display/FormerPicture.h"

#include "display/Gpu.h"
#include "display/Painter.h"

namespace display {

void FormerPicture::keep(platform::Bitmap picture) {
    forget();
    _pixels = std::move(picture);
}

void FormerPicture::pack() {
    constexpr int QUALITY = 92; // Nobody sees it change into the true one.
    if (!_pixels.pixels.empty())
        _packed = platform::encodeJpeg(std::exchange(_pixels, {}), QUALITY);
    _storage.reset();
}

void FormerPicture::draw(Painter& painter, int width, int height) {
    if (!_storage) {
        auto pixels = _packed.empty() ? _pixels : platform::decodePicture(_packed).value_or(platform::Bitmap());
        if (pixels.pixels.empty())
            return;
        pixels.isPremultiplied = true; // It has no alpha.
        _storage = std::make_shared<TextureStorage>(pixels.width, pixels.height, TextureStorage::Options());
        _storage->setPixels(std::move(pixels));
    }
    Gpu::uploadNow(*_storage); // Again, when the context was lost once more.
    const Rectangle window{0, 0, double(width), double(height)};
    painter.begin({.width = width, .height = height, .viewPort = window, .area = window});
    painter.addPatch(_storage.get(), Patch::over(window), true);
    painter.end();
}

void FormerPicture::forget() {
    _pixels = {};
    _packed.clear();
    _storage.reset();
}

} // namespace display
