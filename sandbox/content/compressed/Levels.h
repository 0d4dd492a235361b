#pragma once

#include "platform/formats/Picture.h"

#include <vector>

namespace sandbox::content {

/// A picture and its mip levels, down to a single pixel, with colours that do not carry their alpha. What nobody sees
/// has the colour of its neighbours: the GPU mixes them, and whole blocks share theirs.
std::vector<platform::Bitmap> levelsOf(platform::Bitmap picture);

} // namespace sandbox::content
