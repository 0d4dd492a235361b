#pragma once

#include "display/Texture.h"

namespace display {

/// A picture in memory that can change while it is shown: made at its final size, filled in place later.
class BitmapData {
public:
    BitmapData(int width, int height, uint32_t argb = 0x00FFFFFF);
    explicit BitmapData(platform::Bitmap bitmap) : _bitmap(std::move(bitmap)) {}

    int width() const { return _bitmap.width; }
    int height() const { return _bitmap.height; }
    const platform::Bitmap& bitmap() const { return _bitmap; }

    /// Puts another picture in the place of our pixels; what reaches over the edges is cut off.
    void copy(const platform::Bitmap& source, int x = 0, int y = 0);
    void fill(const Rectangle& area, uint32_t argb);

    /// Shows the present pixels, whatever they become.
    const TexturePtr& texture();

private:
    void update();

    platform::Bitmap _bitmap;
    TexturePtr _texture;
};

} // namespace display
