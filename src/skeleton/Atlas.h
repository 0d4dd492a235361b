#pragma once

#include "display/Geometry.h"

#include <map>
#include <string>
#include <string_view>

namespace skeleton {

/// Where the pictures of a skeleton lie on their page. Read apart from the page, so that a worker can do it before
/// there is a texture.
class Atlas {
public:
    /// Lengths are pixels.
    struct Region {
        double left = 0; ///< Of the stored part, on the page.
        double top = 0;
        double width = 0; ///< Of the stored part, upright.
        double height = 0;
        double cutLeft = 0; ///< What was trimmed off the picture.
        double cutTop = 0;
        double fullWidth = 0; ///< Before trimming.
        double fullHeight = 0;
        int quarterTurns = 0; ///< Counter-clockwise, as it is stored.

        /// Where a point of the upright stored part lies on the page.
        display::Point onPage(double x, double y) const;
    };

    /// The text that comes with the bone format ("skeleton.atlas"). Whatever pages it names, there is one.
    static Atlas readText(std::string_view text);
    /// The JSON that comes with the armature format ("texture.json"). Throws when it is none.
    static Atlas readJson(std::string_view json);

    /// The page's colours are already multiplied by their alpha.
    bool isPremultiplied() const { return _isPremultiplied; }
    /// Null when there is none of this name. Some packers leave the pictures' extension: "arm" finds "arm.png" too.
    const Region* find(std::string_view name) const;

private:
    std::map<std::string, Region, std::less<>> _regions;
    bool _isPremultiplied = false;
};

} // namespace skeleton
