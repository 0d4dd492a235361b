/*
 * Draws simple shapes with cairo and returns them as masks. Each maker hands Mask::drawn a
 * function that lays a path and fills it, while roundedPath only lays the path and leaves its use
 * to the caller.
 */
#pragma once

#include "sandbox/content/paint/Mask.h"

#include <cairo.h>

#include <algorithm>
#include <numbers>

namespace sandbox::content {

inline void roundedPath(cairo_t* cairo, double x, double y, double width, double height, double radius) {
    using std::numbers::pi;
    // A radius above half the shorter side would make the arcs overlap: 30 on a 100 by 20 box
    // becomes 10.
    radius = std::min({radius, width / 2, height / 2});
    // Without this cairo would draw a line from the previous point to the first arc.
    cairo_new_sub_path(cairo);
    // Angles grow clockwise, as y points down. Cairo joins each arc to the next by a straight
    // line, which makes the sides.
    cairo_arc(cairo, x + width - radius, y + radius, radius, -pi / 2, 0);
    cairo_arc(cairo, x + width - radius, y + height - radius, radius, 0, pi / 2);
    cairo_arc(cairo, x + radius, y + height - radius, radius, pi / 2, pi);
    cairo_arc(cairo, x + radius, y + radius, radius, pi, 3 * pi / 2);
    cairo_close_path(cairo);
}

/// A rectangle with round corners, so far from the edges of its picture.
inline Mask rounded(int width, int height, double inset, double radius) {
    return Mask::drawn(width, height, [=](cairo_t* cairo) {
        roundedPath(cairo, inset, inset, width - 2 * inset, height - 2 * inset, radius);
        cairo_fill(cairo);
    });
}

/// A rectangle whose corners are cut off in a hollow curve, as old tickets and shields have them.
inline Mask hollowed(int width, int height, double inset, double radius) {
    return Mask::drawn(width, height, [=](cairo_t* cairo) {
        using std::numbers::pi;
        const double left = inset, top = inset, right = width - inset, bottom = height - inset;
        // The centres are the corners themselves and the arcs run backwards, so the curves bend
        // inwards: the first goes from radius below the corner to radius right of it. The radius
        // is used as given; at half a side, neighbouring curves meet.
        cairo_arc_negative(cairo, left, top, radius, pi / 2, 0);
        cairo_arc_negative(cairo, right, top, radius, pi, pi / 2);
        cairo_arc_negative(cairo, right, bottom, radius, 3 * pi / 2, pi);
        cairo_arc_negative(cairo, left, bottom, radius, 2 * pi, 3 * pi / 2);
        cairo_close_path(cairo);
        cairo_fill(cairo);
    });
}

inline Mask disc(int width, int height, double x, double y, double radius) {
    return Mask::drawn(width, height, [=](cairo_t* cairo) {
        cairo_arc(cairo, x, y, radius, 0, 2 * std::numbers::pi);
        cairo_fill(cairo);
    });
}

} // namespace sandbox::content
