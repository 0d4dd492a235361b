#include "display/BitmapFont.h"

#include "platform/Error.h"

#include <cmath>
#include <cstdint>
#include <cstdlib>

/// A broken description ends in our error; what is accepted can be measured with.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const auto page = display::Texture::empty(64, 64);
    try {
        const display::BitmapFont font(page, {reinterpret_cast<const char*>(data), size});
        const auto* glyph = font.glyph(U'A');
        if (!std::isfinite(font.size() + font.lineHeight() + font.base() + font.kerning(U'A', U'V')) ||
            (glyph &&
                !std::isfinite(glyph->advance + glyph->offsetX + glyph->offsetY + glyph->area.width + glyph->area.x)))
            std::abort();
    } catch (const platform::Error&) {
    }
    return 0;
}
