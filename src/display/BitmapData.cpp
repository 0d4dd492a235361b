#include "display/BitmapData.h"

#include "platform/Numbers.h"

#include <algorithm>

namespace display {

BitmapData::BitmapData(int width, int height, uint32_t argb) : _bitmap(width, height) {
    fill({0, 0, double(width), double(height)}, argb);
}

void BitmapData::copy(const platform::Bitmap& source, int x, int y) {
    platform::Bitmap premultiplied;
    const platform::Bitmap* from = &source;
    if (_bitmap.isPremultiplied != source.isPremultiplied) {
        // Both go to the GPU premultiplied in the end.
        _bitmap.premultiply();
        premultiplied = source;
        premultiplied.premultiply();
        from = &premultiplied;
    }
    const int left = std::max(0, x);
    const int right = std::min(width(), x + source.width);
    for (int row = std::max(0, y); row < std::min(height(), y + source.height) && left < right; ++row)
        std::copy_n(from->at(left - x, row - y), size_t(right - left) * 4, _bitmap.at(left, row));
    update();
}

void BitmapData::fill(const Rectangle& area, uint32_t argb) {
    const uint32_t alpha = argb >> 24;
    const auto channel = [&](int shift) {
        const uint32_t value = argb >> shift & 0xFF;
        return uint8_t(_bitmap.isPremultiplied ? value * alpha / 255 : value);
    };
    const uint8_t rgba[] = {channel(16), channel(8), channel(0), uint8_t(alpha)};
    const Rectangle inside = area.intersection({0, 0, double(width()), double(height())});
    for (int y = platform::toInt(inside.y); y < platform::toInt(inside.bottom()); ++y)
        for (int x = platform::toInt(inside.x); x < platform::toInt(inside.right()); ++x)
            std::copy_n(rgba, 4, _bitmap.at(x, y));
    update();
}

const TexturePtr& BitmapData::texture() {
    if (!_texture)
        _texture = Texture::fromBitmap(_bitmap);
    return _texture;
}

void BitmapData::update() {
    if (_texture)
        _texture->storage()->setPixels(_bitmap);
}

} // namespace display
