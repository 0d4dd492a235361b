#pragma once

#include "display/Container.h"
#include "display/TextField.h"
#include "display/Texture.h"

#include <string>

namespace gallery {

/// Everything shown is made by the program itself, so that the gallery needs no files.

display::TexturePtr gem(int size, uint32_t rgb);
/// 16 x 16, made to be repeated.
display::TexturePtr tile();
/// A frame with ornaments in its corners, 32 x 32, to be sliced at 10 + 12 + 10.
display::TexturePtr frame();
/// A light bar with round ends, 40 x 24, to be sliced at 12 + 16 + 12 and dyed.
display::TexturePtr pill();
/// A card's picture: sky, hill and sun.
display::TexturePtr landscape(int width, int height);

/// Registers two bitmap fonts, drawn from the system's: "white" at 32 and "gold" at 48 pixels.
void registerFonts();
std::shared_ptr<display::TextField> addText(display::Container& parent, const std::string& text, double x, double y,
    double size = 16, uint32_t color = 0xFFFFFF);

} // namespace gallery
