#pragma once

#include "display/Container.h"

#include <vector>

namespace gallery {

constexpr int WIDTH = 860;
constexpr int HEIGHT = 540;

/// One page of the gallery. Its picture is taken after a second.
struct Scene {
    const char* name;
    void (*build)(display::Container& page);
};

const std::vector<Scene>& scenes();

void buildPictures(display::Container& page);
void buildBlending(display::Container& page);
void buildText(display::Container& page);
void buildMasks(display::Container& page);
void buildFilters(display::Container& page);
void buildTweens(display::Container& page);
void buildOverlay(display::Container& page);

} // namespace gallery
