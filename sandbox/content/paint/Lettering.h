#pragma once

#include "sandbox/content/paint/Mask.h"

#include <string>

namespace sandbox::content {

/// Words in the game's type face, as shapes. May be asked from several threads.
class Lettering {
public:
    static void open(const std::string& file);

    /// On one line, in the middle of a picture of that size.
    static Mask shape(const std::string& text, int width, int height, double size);
    static double width(const std::string& text, double size);
};

} // namespace sandbox::content
