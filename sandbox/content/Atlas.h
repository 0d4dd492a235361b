#pragma once

#include "sandbox/content/paint/Picture.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace sandbox::content {

/// Many pictures on one, and which lies where. Their edge pixels go on a little beyond them, so that stretched and
/// shrunk ones don't let their neighbours through.
struct Atlas {
    /// What a picture becomes when the empty space round it is cut off.
    struct Cut {
        int left = 0;
        int top = 0;
        int fullWidth = 0;
        int fullHeight = 0;
    };
    struct Place {
        std::string name;
        int x;
        int y;
        int width;
        int height;
        Cut cut;
    };
    Picture picture;
    std::vector<Place> places;

    /// Those of these names without their empty space.
    static Atlas pack(const std::map<std::string, Picture>& pictures, const std::set<std::string>& cutOut = {});
    std::string xml() const;
};

} // namespace sandbox::content
