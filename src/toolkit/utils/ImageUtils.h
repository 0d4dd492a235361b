#pragma once

#include "display/Image.h"

namespace toolkit {

/// Turns and mirrors the picture inside an image, whose own place and size stay. Each call starts from how the picture
/// lies now.
class ImageUtils {
public:
    /// By quarters; none for 0 and less.
    static void rotateTextureClockwise(display::Image& image, int times);
    static void rotateTextureCounterClockwise(display::Image& image, int times);
    static void flipTextureHorizontally(display::Image& image);
    static void flipTextureVertically(display::Image& image);

    /// A frame of lines inside a rectangle. It takes no touches.
    static std::shared_ptr<display::DisplayObject> createBorder(
        double width, double height, uint32_t rgb = 0xFFFFFF, double thickness = 1);
};

} // namespace toolkit
