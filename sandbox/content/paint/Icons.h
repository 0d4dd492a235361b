#pragma once

#include "sandbox/content/paint/Mask.h"

#include <string>

namespace sandbox::content {

/// The silhouettes of the icon package, by their names there. May be asked from several threads.
class Icons {
public:
    static void open(const std::string& file);

    /// Drawn into a square of that size in the middle of a larger one. Throws for an unknown name.
    static Mask shape(const std::string& name, int size, int margin = 0);
};

} // namespace sandbox::content
