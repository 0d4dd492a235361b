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
    /// What was drawn into textures is gone with their context: the page is built anew.
    bool isLostWithContext = false;
};

const std::vector<Scene>& scenes();

void buildPictures(display::Container& page);
void buildBlending(display::Container& page);
void buildText(display::Container& page);
void buildMasks(display::Container& page);
void buildFilters(display::Container& page);
void buildRenderTextures(display::Container& page);
void buildSpace(display::Container& page);
void buildTweens(display::Container& page);
void buildOverlay(display::Container& page);
void buildSkeletons(display::Container& page);

} // namespace gallery
