#pragma once

#include "display/Pass.h"

namespace display {

/// Neighbouring quads of one command that go to the GPU together. Textures are told by their slots, one bit each.
struct DrawCall {
    size_t firstCorner;
    size_t endCorner;
    unsigned slots = 1;
    bool isShrunk = false; ///< Shown at less than half their size: only then mip maps make a difference.
    bool isAlone = false;  ///< Its alpha takes the place of others.
    double pixels = 0;     ///< Covered, several times where several lie above each other.

    bool isShared() const { return (slots & (slots - 1)) != 0; }

    /// Cuts a command so that pictures share a call only where it pays.
    static void cut(const Pass& pass, size_t command, std::vector<DrawCall>& calls);

private:
    /// Whether a neighbour may join.
    bool takes(const DrawCall& next) const;
    static DrawCall ofOneTexture(const Pass& pass, const Pass::Command& command, size_t first, size_t end);
};

} // namespace display
