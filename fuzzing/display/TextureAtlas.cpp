#include "display/TextureAtlas.h"

#include "platform/Error.h"

#include <cmath>
#include <cstdint>
#include <cstdlib>

/// A broken description ends in our error; regions of an accepted one have a size and a place.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const auto page = display::Texture::empty(64, 64);
    try {
        const display::TextureAtlas atlas(page, {reinterpret_cast<const char*>(data), size});
        for (const auto& name : atlas.names()) {
            const auto region = atlas.region(name);
            const auto corner = region->toStorage(1, 1);
            if (!std::isfinite(region->width() + region->height() + corner.x + corner.y))
                std::abort();
        }
    } catch (const platform::Error&) {
    }
    return 0;
}
