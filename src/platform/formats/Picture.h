#pragma once

#include "platform/Callback.h"
#include "platform/Loop.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// Pixels in memory: red, green, blue, alpha, a byte each, rows from the top.
struct Bitmap {
    int width = 0;
    int height = 0;
    bool isPremultiplied = false; ///< Colours already carry their alpha.
    std::vector<uint8_t> pixels;

    Bitmap() = default;
    Bitmap(int w, int h) : width(w), height(h), pixels(size_t(w) * size_t(h) * 4) {}

    uint8_t* at(int x, int y) { return pixels.data() + (size_t(y) * size_t(width) + size_t(x)) * 4; }
    const uint8_t* at(int x, int y) const { return const_cast<Bitmap*>(this)->at(x, y); }
    void premultiply();
};

struct PictureSize {
    int width = 0;
    int height = 0;
};

/// PNG and JPEG, told apart by their content. Nothing when the bytes are neither, damaged, or larger than the client
/// can show: 8192 pixels a side, and no more in all than 4096 × 4096 have.
std::optional<Bitmap> decodePicture(std::string_view bytes);
/// The same on a worker, premultiplied; the handler gets its answer on a later turn.
[[nodiscard]] Loop::Registration decodePictureLater(std::string bytes, Callback<void(std::optional<Bitmap>&)> handler);

/// From the first 24 bytes of a PNG.
std::optional<PictureSize> pngSize(std::string_view header);

std::string encodePng(const Bitmap& bitmap);
std::string encodeJpeg(const Bitmap& bitmap, int quality);

} // namespace platform
