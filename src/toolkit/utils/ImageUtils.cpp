#include "toolkit/utils/ImageUtils.h"

#include "display/Container.h"

namespace toolkit {

using display::Image;
using display::Quad;

namespace {

enum Corner { TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT };

/// Each corner takes what the one of the same place in `sources` has shown.
void exchange(Image& image, const std::array<Corner, 4>& sources) {
    std::array<display::Point, 4> former;
    for (int corner = 0; corner < 4; ++corner)
        former[size_t(corner)] = image.textureCoordinates(corner);
    for (int corner = 0; corner < 4; ++corner)
        image.setTextureCoordinates(corner, former[sources[size_t(corner)]]);
}

} // namespace

void ImageUtils::rotateTextureClockwise(Image& image, int times) {
    for (int i = 0; i < times % 4; ++i)
        exchange(image, {BOTTOM_LEFT, TOP_LEFT, BOTTOM_RIGHT, TOP_RIGHT});
}

void ImageUtils::rotateTextureCounterClockwise(Image& image, int times) {
    for (int i = 0; i < times % 4; ++i)
        exchange(image, {TOP_RIGHT, BOTTOM_RIGHT, TOP_LEFT, BOTTOM_LEFT});
}

void ImageUtils::flipTextureHorizontally(Image& image) {
    exchange(image, {TOP_RIGHT, TOP_LEFT, BOTTOM_RIGHT, BOTTOM_LEFT});
}

void ImageUtils::flipTextureVertically(Image& image) {
    exchange(image, {BOTTOM_LEFT, BOTTOM_RIGHT, TOP_LEFT, TOP_RIGHT});
}

std::shared_ptr<display::DisplayObject> ImageUtils::createBorder(
    double width, double height, uint32_t rgb, double thickness) {
    auto border = platform::create<display::Container>();
    border->setTouchable(false);
    border->add<Quad>(thickness, height, rgb);
    border->add<Quad>(width, thickness, rgb);
    border->add<Quad>(thickness, height, rgb)->setX(width - thickness);
    border->add<Quad>(width, thickness, rgb)->setY(height - thickness);
    return border;
}

} // namespace toolkit
