/*
 * Declares the gallery's page builders: each takes the container it is to put one kind of display
 * object into, and returns nothing.
 */
#pragma once

#include "display/Container.h"

namespace gallery {

void buildLayouts(display::Container& page);
void buildLayers(display::Container& page);
void buildButtons(display::Container& page);
void buildFrames(display::Container& page);
void buildProgress(display::Container& page);
void buildLists(display::Container& page);
void buildInputs(display::Container& page);
void buildWindows(display::Container& page);

} // namespace gallery
