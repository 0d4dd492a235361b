#include "skeleton/SkeletonData.h"

#include "display/Painter.h"
#include "platform/Error.h"
#include "skeleton/Skeleton.h"

#include <cstdint>

/// Whatever is accepted plays: every state, beyond its end, with all that it shows.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const auto page = [] {
        const auto texture = display::Texture::empty(64, 64);
        texture->storage()->makeDrawable();
        return texture;
    }();
    static display::Painter painter;
    static const auto atlas = skeleton::Atlas::readText("page.png\nsize: 64,64\narm\nbounds: 0,0,40,10\n");
    try {
        const auto read = skeleton::SkeletonData::read({reinterpret_cast<const char*>(data), size}, atlas, 64, 64);
        const auto shown = platform::create<skeleton::Skeleton>(read, page);
        shown->setEventHandler([](const std::string&) {});
        for (const auto& state : read->stateNames()) {
            shown->playState(state);
            for (const double seconds : {0.1, 0.4, 0.5, 10.0}) {
                shown->advanceTime(seconds);
                shown->shownSlots();
                painter.begin({.width = 64, .height = 64, .viewPort = {0, 0, 64, 64}, .area = {0, 0, 64, 64}});
                painter.draw(*shown);
                painter.end();
            }
        }
    } catch (const platform::Error&) {
    }
    return 0;
}
