#pragma once

#include "sandbox/content/paint/Picture.h"

#include <string>

namespace sandbox::content {

/// The free paintings, by their place in the package. Each comes from its painter's own lamp and sheet; here they are
/// made to fit the game.
class Painting {
public:
    static void open(const std::string& folder);

    static Picture load(const std::string& name);
    /// The smallest part that holds all that one sees.
    struct Area {
        int left;
        int top;
        int right;
        int bottom;
        double middleX() const { return (left + right) / 2.0; }
        double middleY() const { return (top + bottom) / 2.0; }
    };
    static Area shown(const Picture& picture);
    /// Larger, and as sharp as the eye expects it there.
    static Picture enlarged(const Picture& picture, double factor);
    /// With the game's lamp on its edges: figures stand out from dark grounds.
    static Picture lit(Picture picture, float strength);
    /// Where the painter's sheet cut it off, it ends in mist.
    static Picture withoutCuts(Picture picture);
};

} // namespace sandbox::content
