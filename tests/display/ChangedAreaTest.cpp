#include "display/ChangedArea.h"

#include <gtest/gtest.h>

using namespace display;

namespace {

/// A window of 200 x 100 with squares of ten pixels at these places.
std::unique_ptr<Pass> picture(const std::vector<float>& places, int bufferAge) {
    static const TextureStorage texture(1, 1, {});
    auto pass = std::make_unique<Pass>();
    pass->target = {.width = 200, .height = 100, .viewPort = {0, 0, 200, 100}, .area = {0, 0, 200, 100}};
    pass->target.bufferAge = bufferAge;
    pass->projections.resize(1);
    auto& command = pass->commands.emplace_back();
    command.textures[0] = &texture;
    command.textureCount = 1;
    for (const float x : places)
        for (const auto& [right, below] : {std::pair(0, 0), {10, 0}, {0, 10}, {10, 10}})
            *pass->corners.grow(1) = {x + float(right), float(below), 0, 0, 0, 0};
    return pass;
}

std::string columns(const ChangedArea& area) {
    std::string text;
    for (const auto& r : area.rectangles())
        text += std::to_string(int(r.x)) + "-" + std::to_string(int(r.right())) + " ";
    return text;
}

} // namespace

TEST(StaleArea, isWhatChangedSinceThePictureInTheBuffer) {
    const struct {
        std::vector<float> places;
        int bufferAge;
        const char* stale;
    } frames[] = {
        {{0, 100}, 1, "0-200 "},                      // Nothing is known of the first.
        {{0, 120}, 1, "99-111 119-131 "},             // A pixel more at each side.
        {{0, 120}, 1, ""},                            // It is there already,
        {{40, 120}, 2, "0-11 39-51 99-111 119-131 "}, // and so it was no frame.
        {{40, 60, 120}, 1, "59-71 "},                 // One more among the others,
        {{60, 120}, 1, "39-51 "},                     // and one less.
        {{60, 121}, 9, "0-200 "},                     // Who remembers that long?
        {{60, 122}, 0, "0-200 "},
    };
    StaleArea area;
    std::unique_ptr<Pass> former;
    for (const auto& [places, bufferAge, stale] : frames) {
        auto present = picture(places, bufferAge);
        EXPECT_EQ(columns(area.find(former.get(), 0, *present)), stale) << testing::PrintToString(places);
        former = std::move(present);
    }
}
