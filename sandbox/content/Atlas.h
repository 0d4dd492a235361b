#pragma once

#include "sandbox/content/paint/Picture.h"

#include <map>
#include <string>
#include <vector>

namespace sandbox::content {

/// Many pictures on one, and which lies where. Each keeps its full size; its edge pixels go on a
/// little beyond it, so that stretched and shrunk ones don't let their neighbours through.
struct Atlas {
    struct Place {
        std::string name;
        int x;
        int y;
        int width;
        int height;
    };
    Picture picture;
    std::vector<Place> places;

    static Atlas pack(const std::map<std::string, Picture>& pictures);
    std::string xml() const;
};

} // namespace sandbox::content
