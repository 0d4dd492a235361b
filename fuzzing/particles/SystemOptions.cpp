#include "particles/SystemOptions.h"

#include "display/Painter.h"
#include "particles/QuarnParticleSystem.h"
#include "platform/Error.h"

#include <cstdint>

/// A broken configuration ends in our error; what is accepted can be played, in frames of any length.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const auto picture = display::Texture::empty(64, 64);
    static display::Painter painter;
    try {
        const auto options = particles::SystemOptions::read({reinterpret_cast<const char*>(data), size}, picture);
        const auto system = platform::create<particles::QuarnParticleSystem>(options);
        system->start();
        for (const double seconds : {0.02, 0.5, 5.0, 0.0}) {
            system->advanceTime(seconds);
            painter.begin({.width = 64, .height = 64, .viewPort = {0, 0, 64, 64}, .area = {0, 0, 64, 64}});
            painter.draw(*system);
            painter.end();
        }
        system->dispose();
    } catch (const platform::Error&) {
    }
    return 0;
}
