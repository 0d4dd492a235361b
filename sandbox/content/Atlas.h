#pragma once

#include "sandbox/content/paint/Picture.h"

#include <map>
#include <string>

namespace sandbox::content {

/// Many pictures on one, and the XML that tells which lies where. Each keeps its full size; its edge pixels go on a
/// little beyond it, so that stretched and shrunk ones don't let their neighbours through.
struct Atlas {
    Picture picture;
    std::string description;

    static Atlas pack(const std::map<std::string, Picture>& pictures);
};

} // namespace sandbox::content
