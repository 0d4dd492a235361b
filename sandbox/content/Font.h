#pragma once

#include "sandbox/content/paint/Picture.h"

#include <string>

namespace sandbox::content {

/// Glyphs drawn ahead of time: a page, and the XML that the display layer reads beside it.
struct Font {
    Picture page;
    std::string description;

    /// `style`: white (takes colours), gradient, gold or small, see Font.cpp.
    static Font draw(const std::string& file, const std::string& name, int size, const std::string& style);
};

} // namespace sandbox::content
