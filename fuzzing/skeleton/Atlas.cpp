#include "skeleton/Atlas.h"

#include "platform/Error.h"

#include <cmath>
#include <cstdint>
#include <cstdlib>

/// Either text ends as regions with a place, or in our error.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    for (const auto read : {&skeleton::Atlas::readText, &skeleton::Atlas::readJson}) {
        try {
            const auto atlas = read(text);
            if (const auto* region = atlas.find("arm")) {
                const auto corner = region->onPage(region->width, region->height);
                if (!std::isfinite(corner.x + corner.y + region->cutLeft + region->cutTop))
                    std::abort();
            }
        } catch (const platform::Error&) {
        }
    }
    return 0;
}
