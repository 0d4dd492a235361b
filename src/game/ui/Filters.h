#pragma once

#include "display/Filter.h"

namespace game::ui {

/// What is gone or not there yet loses its colours, what is pressed some of its light.
struct FilterConsts {
    static std::shared_ptr<display::Filter> grayScale() { return gray(1, 25.5); }
    static std::shared_ptr<display::Filter> darkGrayScale() { return gray(0.8, 25.6); }
    static std::shared_ptr<display::Filter> pressed() {
        constexpr double SHADE = 0.75;
        return std::make_shared<display::ColorMatrixFilter>(
            display::ColorMatrixFilter::Rows{SHADE, 0, 0, 0, 0, 0, SHADE, 0, 0, 0, 0, 0, SHADE, 0, 0, 0, 0, 0, 1, 0});
    }

private:
    static std::shared_ptr<display::Filter> gray(double contrast, double offset) {
        const double r = contrast * 0.299, g = contrast * 0.587, b = contrast * 0.114; // As bright as they seem.
        return std::make_shared<display::ColorMatrixFilter>(display::ColorMatrixFilter::Rows{
            r, g, b, 0, offset, r, g, b, 0, offset, r, g, b, 0, offset, 0, 0, 0, 1, 0});
    }
};

} // namespace game::ui
