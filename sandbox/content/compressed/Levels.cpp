/*
 * Builds the chain of levels in two passes. On the way down each level is averaged from the one
 * before it, until both sides are 1. On the way back up, pixels with alpha 0 take the colour of
 * the next coarser level, which has been filled by then; their alpha stays 0.
 */
#include "sandbox/content/compressed/Levels.h"

#include <algorithm>

namespace sandbox::content {

using platform::Bitmap;

namespace {

/// Each pixel is the mean of four, in which colours count as much as they are seen.
Bitmap halved(const Bitmap& from) {
    Bitmap half(std::max(1, from.width / 2), std::max(1, from.height / 2));
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) {
            unsigned sums[3] = {};
            unsigned alpha = 0;
            for (int i = 0; i < 4; ++i) {
                // A side that is already 1 pixel long is read twice instead of past its end.
                const auto* pixel =
                    from.at(std::min(2 * x + i % 2, from.width - 1), std::min(2 * y + i / 2, from.height - 1));
                for (int channel = 0; channel < 3; ++channel)
                    sums[channel] += pixel[channel] * pixel[3];
                alpha += pixel[3];
            }
            auto* mean = half.at(x, y);
            // One pixel with red 200 and alpha 255 among three clear ones gives (51000 + 127) /
            // 255 = 200: clear pixels do not darken it.
            for (int channel = 0; channel < 3 && alpha > 0; ++channel)
                mean[channel] = uint8_t((sums[channel] + alpha / 2) / alpha);
            mean[3] = uint8_t((alpha + 2) / 4);
            // An alpha sum of 1 rounds to 0, and levelsOf() would then overwrite this colour.
            if (alpha > 0 && mean[3] == 0)
                mean[3] = 1; // There is something, and its colour is known.
        }
    return half;
}

} // namespace

std::vector<Bitmap> levelsOf(Bitmap picture) {
    std::vector<Bitmap> levels{std::move(picture)};
    while (levels.back().width > 1 || levels.back().height > 1)
        levels.push_back(halved(levels.back()));
    for (size_t i = levels.size() - 1; i-- > 0;) {
        Bitmap& level = levels[i];
        const Bitmap& coarse = levels[i + 1];
        for (int y = 0; y < level.height; ++y)
            for (int x = 0; x < level.width; ++x)
                if (auto* pixel = level.at(x, y); pixel[3] == 0)
                    std::copy_n(
                        coarse.at(std::min(x / 2, coarse.width - 1), std::min(y / 2, coarse.height - 1)), 3, pixel);
    }
    return levels;
}

} // namespace sandbox::content
