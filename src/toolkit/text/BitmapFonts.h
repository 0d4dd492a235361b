#pragma once

#include "display/Texture.h"

#include <string>
#include <string_view>

namespace toolkit {

/// Families of bitmap fonts, each drawn ahead at some sizes. A text takes the smallest that is not below its own size.
class BitmapFonts {
public:
    /// The description names the font and its size.
    static void registerFont(std::string_view family, const display::TexturePtr& page, std::string_view description);
    /// The family's own name when nothing is registered for it.
    static std::string getFontName(std::string_view family, int size);
};

} // namespace toolkit
